import type { Session } from '../engine/connection'
import type { News } from './scripts/report'

/** What to do for each thing that the shell's own scripts tell from inside a page. */
export type Reports = { [Name in keyof News]?: (...details: News[Name]) => unknown }

export function hear(reports: Reports, text: string) {
  const [name, ...details] = JSON.parse(text) as [keyof News, ...never[]]
  // A window that has closed meanwhile needs nothing done.
  Promise.resolve(reports[name]?.(...details)).catch(() => undefined)
}

/** Hears of every new window that a page or a frame of its process asks for, by whatever means. */
export function followNewWindows({ on }: Session, handler: (url: string) => void) {
  const tell = (url: string) => url && !url.startsWith('about:') && handler(url)
  on('Page.windowOpen', ({ url }) => tell(url))
  // The middle button, or a click with Ctrl or Shift.
  on('Page.frameRequestedNavigation', ({ url, disposition }) => {
    if (disposition === 'newTab' || disposition === 'newWindow') tell(url)
  })
}
