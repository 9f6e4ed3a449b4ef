import type { Geometry } from 'x11'
import { ask, type OpenDisplay } from './display'

const NEWS_OF_CHILDREN = 0x00080000
/** An engine that minimises nothing must not keep a window from the user for ever. */
const LONGEST_STAY = 10_000

interface News {
  name: string
  wid: number
  /** The window that tells of a "MapNotify" or "ReparentNotify". */
  event: number
  parent: number
  overrideRedirect: boolean
  message_type: number
}

export interface Captive {
  window: number
  /** Resolves when the window manager gets it. */
  released: Promise<void>
}

interface Hunt {
  isPrey(window: number): boolean
  caught(captive: Captive): void
}

/**
 * The engine puts each window that it opens before all others, with the keyboard. One that shall start hidden is moved
 * into a window that nobody sees, before it can show, and stays there until the engine has minimised it.
 */
export async function createCage({ client, root, atom }: OpenDisplay) {
  const cage = client.AllocID()
  client.CreateWindow(cage, root, 0, 0, 1, 1, 0, 0, 0, 0, { eventMask: NEWS_OF_CHILDREN })
  client.ChangeWindowAttributes(root, { eventMask: NEWS_OF_CHILDREN })
  // By this answer the display tells of every new window.
  const stateRequest = await atom('WM_CHANGE_STATE')

  let hunt: Hunt | undefined
  const releases = new Map<number, () => void>()

  const isHeld = (window: number) => releases.has(window) || hunt?.isPrey(window)

  const keep = (window: number) =>
    new Promise<void>((resolve) => {
      releases.set(window, () => {
        releases.delete(window)
        ask<Geometry>((reply) => client.GetGeometry(window, reply)).then(
          ({ xPos, yPos }) => {
            // The window goes where the engine has put it meanwhile.
            client.ReparentWindow(window, root, xPos, yPos)
            resolve()
          },
          () => undefined, // The window has closed.
        )
      })
      setTimeout(() => releases.get(window)?.(), LONGEST_STAY).unref()
    })

  client.on('event', ({ name, wid, event, parent, overrideRedirect, message_type }: News) => {
    if (name === 'CreateNotify' && !overrideRedirect && hunt?.isPrey(wid))
      // Helpers of the engine that never show may come along: they work in there as well.
      client.ReparentWindow(wid, cage, 0, 0)
    else if (name === 'MapNotify' && event === cage && hunt?.isPrey(wid)) {
      hunt.caught({ window: wid, released: keep(wid) })
      hunt = undefined
    } else if (name === 'ReparentNotify' && event === cage && parent !== cage && isHeld(wid))
      // A window manager that was about to show the window has taken it out again.
      client.ReparentWindow(wid, cage, 0, 0)
    else if (name === 'ClientMessage' && message_type === stateRequest) releases.get(wid)?.()
  })

  return {
    /** Takes the next window that fits. */
    next: (isPrey: Hunt['isPrey']) =>
      new Promise<Captive>((caught) => void (hunt = { isPrey, caught })),
    giveUp: () => void (hunt = undefined),
  }
}
