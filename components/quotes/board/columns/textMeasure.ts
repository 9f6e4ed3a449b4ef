import { offScreenCanvas } from '@/chart_engine/offScreen'

/** Where nothing is drawn, any width will do. */
const ROUGHLY = 7

/** Tells how wide a text is in the page's type. */
export function textMeasure(): (text: string) => number {
  const context = offScreenCanvas().getContext('2d')
  if (!context) return (text) => text.length * ROUGHLY
  // The short form "font" is empty as soon as the page asks for figures of one width.
  const { fontWeight, fontSize, fontFamily } = getComputedStyle(document.body)
  context.font = `${fontWeight} ${fontSize} ${fontFamily}`
  return (text) => context.measureText(text).width
}
