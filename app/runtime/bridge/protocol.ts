import type { Members } from './members'

/** The function through which a page speaks to the main process: this and the id of its window. */
export const CHANNEL = '__zufSend '

/** The function that each page offers for messages from the main process. */
export const RECEIVER = '__zufReceive'

/** The same for a message that is too long to be sent: the page fetches it by its name. */
export const FETCHER = '__zufFetch'

/** Below this path the main process answers requests of application pages. */
export const REQUESTS = '/__zuf/'

/** The first message of a new page. */
export const HELLO = ''

/** Stands in the script of windows where its `StartData` go: a page that had to ask for them would wait. */
export const START_DATA = '__ZUF_START_DATA__'

export interface StartData {
  services: Members
  platform: NodeJS.Platform
  /** Of the desktop shell. */
  version: string
}
