import type { Page } from './page'

/** What a press of the keys multiplies by, and how far they go. */
const STEP = 1.1
const LIMITS = [0.5, 3] as const

export type Zoom = ReturnType<typeof createZoom>

/**
 * The zoom of one window. The engine's own belongs to a host name, which all our windows share, and outlasts
 * the run; so the page is given a screen of coarser or finer pixels instead.
 */
export function createZoom(page: Page) {
  let factor = 1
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

  return {
    set,
    pixelRatio,
    factor: () => factor,
    step(direction: 1 | -1) {
      const next = Math.round(factor * STEP ** direction * 100) / 100
      return set(Math.min(Math.max(next, LIMITS[0]), LIMITS[1]))
    },
  }
}
