import type { OpenDisplay } from './display'

const NEWS_OF_CHILDREN = 0x00080000

interface News {
  name: string
  wid: number
  /** The window that tells of a "MapNotify" or "ReparentNotify". */
  event: number
  parent: number
  overrideRedirect: boolean
}

interface Hunt {
  isPrey(window: number): boolean
  caught(window: number): void
}

/**
 * The engine puts each window that it opens before all others, with the keyboard. One that shall start hidden is moved
 * into a window that nobody sees, before it can show, and leaves it once it is hidden.
 */
export async function createCage(
  { client, root, now }: OpenDisplay,
  hide: (window: number) => void,
) {
  const cage = client.AllocID()
  client.CreateWindow(cage, root, 0, 0, 1, 1, 0, 0, 0, 0, { eventMask: NEWS_OF_CHILDREN })
  client.ChangeWindowAttributes(root, { eventMask: NEWS_OF_CHILDREN })
  // By this answer the display tells of every new window.
  await now()
  let hunt: Hunt | undefined

  client.on('event', ({ name, wid, event, parent, overrideRedirect }: News) => {
    if (!hunt?.isPrey(wid)) return
    if (name === 'CreateNotify' && !overrideRedirect)
      // Helpers of the engine that never show may come along: they work in there as well.
      client.ReparentWindow(wid, cage, 0, 0)
    else if (name === 'ReparentNotify' && event === cage && parent !== cage)
      // A window manager that was about to show the window has taken it out again.
      client.ReparentWindow(wid, cage, 0, 0)
    else if (name === 'MapNotify' && event === cage) {
      hide(wid)
      client.ReparentWindow(wid, root, 0, 0)
      hunt.caught(wid)
      hunt = undefined
    }
  })

  return {
    /** Takes the next window that fits. */
    next: (isPrey: Hunt['isPrey']) =>
      new Promise<number>((caught) => void (hunt = { isPrey, caught })),
    giveUp: () => void (hunt = undefined),
  }
}
