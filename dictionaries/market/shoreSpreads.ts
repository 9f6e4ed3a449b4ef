import { handleDataPrecision, handleFloatingNumber } from '../format/numbers'
import { isFigure } from './values'

/** A price, if there is one, and the decimals that it is shown with. */
export interface ShownPrice {
  price?: number
  decimals?: number
}

function asShown({ price, decimals }: ShownPrice) {
  if (!isFigure(price)) return undefined
  return decimals === undefined ? price : handleDataPrecision(price, decimals)
}

/** One price less another, both as they are shown, so that a reader can check it. */
export function spreadOf(first: ShownPrice, second: ShownPrice): number | undefined {
  const [minuend, subtrahend] = [asShown(first), asShown(second)]
  if (minuend === undefined || subtrahend === undefined) return undefined
  return handleFloatingNumber(minuend - subtrahend)
}

/** The spread of two prices in ten-thousandths. */
export function pipsBetween(first: ShownPrice, second: ShownPrice): number | undefined {
  const spread = spreadOf(first, second)
  return spread && handleDataPrecision(spread * 10_000, 6)
}
