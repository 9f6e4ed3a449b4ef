import type { Page } from './page'

/** What a press of the keys multiplies by, and how far they go. */
const STEP = 1.1
const LIMITS = [0.5, 3] as const

/** What a page reads of one notch of the wheel, and the part of it that counts for one: pages round, and zoom late. */
const NOTCH = 120
const ENOUGH = 0.8

export type Zoom = ReturnType<typeof createZoom>

/**
 * The zoom of one window. The engine's own belongs to a host name, which all our windows share, and outlasts
 * the run; so the page is given a screen of coarser or finer pixels instead.
 */
export function createZoom(page: Page) {
  let factor = 1
  let turned = 0
  let screenRatio: Promise<number> | undefined
  /** Pixels of the screen to one of the window; asked before a zoom can change the answer. */
  const pixelRatio = () => (screenRatio ??= page.evaluate<number>('devicePixelRatio'))

  async function set(next: number) {
    if (next === factor || !(next > 0)) return
    factor = next
    const deviceScaleFactor = (await pixelRatio()) * next
    const screen = { width: 0, height: 0, mobile: false, scale: next, deviceScaleFactor }
    if (next === 1) await page.session.send('Emulation.clearDeviceMetricsOverride')
    else await page.session.send('Emulation.setDeviceMetricsOverride', screen)
  }

  function step(direction: number) {
    const next = Math.round(factor * STEP ** direction * 100) / 100
    return set(Math.min(Math.max(next, LIMITS[0]), LIMITS[1]))
  }

  return {
    set,
    step,
    pixelRatio,
    factor: () => factor,
    /** A zoomed page reads less of the same turn. A finger's smallest moves add up to a notch. */
    turn(distance: number) {
      turned += (distance * factor) / NOTCH
      if (Math.abs(turned) < ENOUGH) return
      void step(Math.sign(turned))
      turned = 0
    },
  }
}
