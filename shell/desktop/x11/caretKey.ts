import { setTimeout as wait } from 'node:timers/promises'
import type { OpenDisplay } from './display'
import { locateKey, LOCKS } from './keys'

/** Of the keyboard, which waits after each key that is handed over: until the next one, or with that key sent on. */
const [GO_ON, SEND_ON] = [4, 5]
const NOW = 0
/** A busy page holds the keys of the whole display up no longer. */
const LONGEST_WAIT = 500

interface KeyNews {
  name: string
  wid: number
  keycode: number
}

/**
 * At an F7 that no page has taken, such as one that comes before a page has loaded, the engine asks whether to browse with
 * a caret. So it never gets that key: the display hands it over here, and from here it goes to the page alone. Keys that
 * follow wait for it.
 */
export async function keepCaretKey(display: OpenDisplay) {
  const { client } = display
  const key = await locateKey(display, 'F7')
  /** Of the windows that it is kept from; those without a page yet do nothing with it. */
  const pages = new Map<number, () => Promise<unknown> | void>()
  let isHeld = false

  async function press(window: number) {
    // A key that is held is pressed again and again.
    if (!isHeld) await Promise.race([pages.get(window)?.(), wait(LONGEST_WAIT)])
    isHeld = true
    client.AllowEvents(GO_ON, NOW)
  }

  client.on('event', ({ name, wid, keycode }: KeyNews) => {
    if (!name.startsWith('Key') || !pages.has(wid)) return
    if (keycode === key?.keycode && name === 'KeyPress') return void press(wid)
    isHeld = false
    client.AllowEvents(keycode === key?.keycode ? GO_ON : SEND_ON, NOW)
  })

  return {
    keepFrom(window: number) {
      if (!key) return
      pages.set(window, pages.get(window) ?? (() => undefined))
      // The window may have gone again.
      for (const lock of LOCKS) client.GrabKey(window, 0, lock, key.keycode, 1, 0, () => true)
    },
    giveTo: (window: number, page: () => Promise<unknown>) => void pages.set(window, page),
  }
}
