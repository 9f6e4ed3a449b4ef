import type { Members } from './members'

/** The function through which a page speaks to the main process: this and the id of its window. */
export const CHANNEL = '__zufSend '

/** The function that each page offers for messages from the main process. */
export const RECEIVER = '__zufReceive'

/** The function that a page offers for messages too long to be sent: it fetches them by their names. */
export const FETCHER = '__zufFetch'

/** What waits to be fetched is named by a number and its length, by which the page knows that it has all of it. */
export const parcelName = (count: number, { length }: string) => `parcel-${count}-${length}`
export const lengthOfParcel = (name: string) => Number(name.split('-')[2])

/** Below this path the main process answers requests of application pages. */
export const REQUESTS = '/__zuf/'

/** The first message of a new page. */
export const HELLO = ''

/** Stands in the script of windows where its `StartData` go: a page that had to ask for them would wait. */
export const START_DATA = '__ZUF_START_DATA__'

export interface StartData {
  services: Members
  platform: NodeJS.Platform
  /** The version of the desktop shell. */
  version: string
}
