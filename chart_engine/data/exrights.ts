import type { ExrightsEntry, PriceBar } from '../types/bars'

const Right = { None: 0, Forward: 1, Backward: 2 }

/** A linear change of prices: price × factor + offset. */
interface Scale {
  factor: number
  offset: number
}

const unchanged: Scale = { factor: 1, offset: 0 }

/** First one change, then the other. */
const combine = (first: Scale, then: Scale): Scale => ({
  factor: first.factor * then.factor,
  offset: first.offset * then.factor + then.offset,
})

/**
 * What an event does to the price of a share. A row holds the date, then per share: new shares
 * given, new shares offered and their price, cash paid.
 */
function scaleOf([, bonus, offered, offerPrice, cash]: ExrightsEntry): Scale {
  const shares = 1 + Number(bonus ?? 0) + Number(offered ?? 0)
  const paidIn = Number(offered ?? 0) * Number(offerPrice ?? 0)
  return { factor: 1 / shares, offset: (paidIn - Number(cash ?? 0)) / shares }
}

const invert = ({ factor, offset }: Scale): Scale => ({
  factor: 1 / factor,
  offset: -offset / factor,
})

/**
 * Takes the jumps of ex-rights days out of the prices: forward adjustment leaves the newest prices
 * as they are, backward adjustment the oldest.
 */
export function adjustPrices(
  bars: readonly PriceBar[],
  entries: readonly ExrightsEntry[],
  right: number,
): PriceBar[] {
  if (right !== Right.Forward && right !== Right.Backward) return [...bars]
  const events = entries
    .map((entry) => ({ date: Number(entry[0]), scale: scaleOf(entry) }))
    .sort((a, b) => a.date - b.date)

  const adjusted: PriceBar[] = Array.from({ length: bars.length })
  let scale = unchanged
  if (right === Right.Forward) {
    for (let i = bars.length - 1; i >= 0; i--) {
      while (events.length > 0 && events.at(-1)!.date > bars[i]!.Date)
        scale = combine(events.pop()!.scale, scale)
      // The previous close of an ex-rights day is already a price after the event.
      adjusted[i] = adjustBar(bars[i]!, scale)
    }
    return adjusted
  }
  bars.forEach((bar, i) => {
    while (events.length > 0 && events[0]!.date <= bar.Date)
      scale = combine(invert(events.shift()!.scale), scale)
    adjusted[i] = adjustBar(bar, scale)
  })
  return adjusted
}

const priceNames = ['YClose', 'Open', 'High', 'Low', 'Close', 'Settlement'] as const

function adjustBar(bar: PriceBar, { factor, offset }: Scale): PriceBar {
  const adjusted = { ...bar }
  const unit = 10 ** (bar.Px_precision ?? 2)
  for (const name of priceNames) {
    const price = bar[name]
    if (typeof price === 'number')
      adjusted[name] = Math.round((price * factor + offset) * unit) / unit
  }
  return adjusted
}
