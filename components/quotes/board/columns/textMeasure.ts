import { offScreenCanvas } from '@/chart_engine/offScreen'

/** Where nothing is drawn, any width will do. */
const ROUGHLY = 7

/** Tells how wide a text is in the page's type. */
export function textMeasure(): (text: string) => number {
  const context = offScreenCanvas().getContext('2d')
  if (!context) return (text) => text.length * ROUGHLY
  context.font = getComputedStyle(document.body).font
  return (text) => context.measureText(text).width
}
