import type { ChartContainer } from './types'

/** Canvas pixels of one CSS pixel; 1 where there is no display. */
export const GetDevicePixelRatio = (): number =>
  typeof window === 'undefined' ? 1 : window.devicePixelRatio || 1

/** The browser rounds lengths down to parts of a pixel. */
const HAIR = 1 / 64

/**
 * The longest length up to this one, in CSS pixels, that fills whole pixels of the screen. Where one CSS pixel is
 * 1.25 of them, few lengths do, and a canvas of any other would be blurred.
 */
export function sharpLength(length: number): number {
  const ratio = GetDevicePixelRatio()
  const pixels = length * ratio
  return Number.isInteger(pixels) ? length : (Math.floor(pixels) + HAIR) / ratio
}

/** The centre of a device pixel, where a one-pixel line is crisp. @public */
export const toHalfPixel = (v: number): number => Math.trunc(v) + 0.5

/** The nearest whole pixel; negative values are truncated. @public */
export const roundToPixel = (v: number): number => (v + 0.5) | 0

/** Whether a height lies in the strip of the time axis, below every window. `y` is in canvas pixels. */
export function isBelowLastSubFrame(y: number, container: Pick<ChartContainer, 'Frame'>): boolean {
  const last = container.Frame.SubFrame.at(-1)
  return last !== undefined && y > last.Frame.ChartBorder.GetBottom()
}

/** "07" for 7, but the number 12 for 12. @public */
export const padTwoDigits = (n: number): string | number => (n < 10 ? `0${n}` : n)
