import type { Members } from './members'

/** The function through which a page speaks to the main process. */
export const CHANNEL = '__zufSend'

/** The function that each page offers for messages from the main process. */
export const RECEIVER = '__zufReceive'

/** The first message of a new page. */
export const HELLO = ''

/** Where a page fetches its `StartData`, at once and before its own code runs. */
export const START_PATH = '/__zuf/start'

export interface StartData {
  /** The window that shows the page. */
  id: number
  services: Members
  platform: NodeJS.Platform
  /** Of the desktop shell. */
  version: string
}
