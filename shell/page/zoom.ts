import type { Page } from './page'

/** What a press of the keys multiplies the zoom by, and how far it goes. */
const STEP = 1.1
const LIMITS = [0.5, 3] as const

/**
 * Keeps texts off the middle between two pixels. The engine paints a page in tiles, and would round such a text up in one
 * and down in the next: it would lose its top at their edge.
 */
const HAIR = 1e-4

/** What a page reads of one notch of the wheel. */
const NOTCH = 120

export type Zoom = ReturnType<typeof createZoom>

/**
 * The zoom of one window. The engine's own belongs to a host name, which all our windows share, and outlasts
 * the run; so the page is given a screen of coarser or finer pixels instead. `pixelRatio` tells those of the real one.
 */
export function createZoom(page: Page, pixelRatio: () => Promise<number>) {
  let factor = 1
  /** What the application has set, to which the user returns. */
  let usual = 1
  let turned = 0

  async function change(next: number) {
    if (next === factor || !(next > 0)) return
    factor = next
    const deviceScaleFactor = (await pixelRatio()) * next
    const scale = next + HAIR
    const screen = { width: 0, height: 0, mobile: false, scale, deviceScaleFactor }
    if (next === 1) await page.session.send('Emulation.clearDeviceMetricsOverride')
    else await page.session.send('Emulation.setDeviceMetricsOverride', screen)
  }

  /** Zooms by so many presses of the keys; below zero everything gets smaller. */
  function step(count: number) {
    const next = Math.round(factor * STEP ** count * 100) / 100
    return change(Math.min(Math.max(next, LIMITS[0]), LIMITS[1]))
  }

  return {
    set(next: number) {
      if (next > 0) usual = next
      return change(next)
    },
    reset: () => change(usual),
    step,
    factor: () => factor,
    /**
     * A zoomed page reads less of the same turn. A finger's smallest moves add up to a notch, and a busy engine tells of
     * several notches as one turn.
     */
    turn(distance: number) {
      turned += (distance * factor) / NOTCH
      const notches = Math.round(turned)
      if (!notches) return
      turned = 0
      void step(notches)
    },
  }
}
