import type { BusinessTick } from './businessTicks'

const YIELDS = 1
const NET_PRICES = 2

const noSpan = () => ({ low: Infinity, high: -Infinity })

/**
 * Finds the day's best bid and best offer among rows of yields or of net prices; none on a side that never moved. Of a
 * list that has only grown it reads the new rows alone.
 */
export function bestMarks() {
  let known: readonly BusinessTick[] = []
  let read = 0
  let spans = [noSpan(), noSpan()]

  return (rows: readonly BusinessTick[], dataType?: number): (number | undefined)[] => {
    if (dataType !== YIELDS && dataType !== NET_PRICES) return []
    if (rows !== known) [known, read, spans] = [rows, 0, [noSpan(), noSpan()]]
    for (; read < rows.length; read++) {
      spans.forEach((span, side) => {
        const value = rows[read]![side + 1]
        span.low = Math.min(span.low, value ?? Infinity)
        span.high = Math.max(span.high, value ?? -Infinity)
      })
    }
    const [bid, offer] = spans.map((span) => (span.low < span.high ? span : undefined))
    return dataType === YIELDS ? [bid?.low, offer?.high] : [bid?.high, offer?.low]
  }
}
