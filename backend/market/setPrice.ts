import { addSwings } from './day/swings'
import { limitsOf, unitOf } from './history/closes'
import { isFree } from './history/tradedDays'
import type { Market } from './index'
import { isSettling, type Quote } from './quote'
import type { Security } from './security'
import { onStep } from './steps'
import { minuteAfter } from './time/moments'
import { beijingSpans } from './time/timeline'
import { pointOfPrice } from './trading/lastTick'

/** What setting a price needs of the market's inside. */
interface Hands {
  /** The minutes in which a price was set. */
  leaps: Set<number>
  /** Forgets all that was computed from other prices. */
  revise: () => void
}

const isOpen = (quote: Quote) => quote.hasPrice && !isSettling(quote)

/**
 * Lets a security trade at a price from now on. The leap lies at the beginning of the present minute,
 * so that the very next quote shows the price, even while the clock stands. Before the opening it is
 * the price at which the day opens.
 */
export function setPrice(market: Market, hands: Hands, security: Security, price: number) {
  const { leaps, revise } = hands
  const unit = unitOf(security)
  const least = security.kind.isSigned ? -Infinity : 1
  const wanted = onStep(security, Math.max(least, Math.round(price * unit)))
  const before = market.quote(security)
  const { dayIndex } = before.moment
  const spans = beijingSpans(security, dayIndex)
  const point = pointOfPrice(before)
  const from = minuteAfter(spans, point)
  leaps.add(from)
  revise()
  if (security.pricing) pullLever()
  else shiftPath()

  /** Moves what the price is made of, so that everything else made of it follows. */
  function pullLever() {
    const { price: priceAt, lever } = security.pricing!()
    const jump = { from, amount: 0 }
    lever.jumps.push(jump)
    for (let attempt = 0; attempt < 30; attempt++) {
      const quote = market.quote(security)
      const exact = priceAt(from) * unit
      const missing = wanted - (isOpen(quote) ? quote.last : Math.round(exact))
      if (!missing) return
      jump.amount += 1e-6
      const slope = (priceAt(from) * unit - exact) / 1e-6
      // Rounding may let whole steps leap over the price for ever.
      const step = slope ? (missing / slope) * (attempt < 6 ? 1 : 0.3) : 0
      jump.amount += step - 1e-6
      revise()
    }
  }

  function shiftPath() {
    const quote = market.quote(security)
    const { path } = quote
    const { prices, highs, lows, dayHighs, dayLows } = path
    const last = isOpen(quote) ? quote.last : prices[point]!
    const [down, up] = isFree(security, dayIndex)
      ? [1, Infinity]
      : limitsOf(security, path.previous)
    // Only who sets a price may go beyond a limit.
    const shifted = (value: number) =>
      onStep(
        security,
        Math.min(Math.max(up, wanted), Math.max(Math.min(down, wanted), value + wanted - last)),
      )
    for (let i = point; i < prices.length; i++) {
      const isLeap = i === point
      const opening = i ? prices[i - 1]! : shifted(prices[0]!)
      prices[i] = shifted(prices[i]!)
      highs[i] = isLeap ? Math.max(opening, prices[i]!) : shifted(highs[i]!)
      lows[i] = isLeap ? Math.min(opening, prices[i]!) : shifted(lows[i]!)
      dayHighs[i] = Math.max(dayHighs[i - 1] ?? opening, highs[i]!)
      dayLows[i] = Math.min(dayLows[i - 1] ?? opening, lows[i]!)
    }
    if (path.swings) addSwings(path, security, spans, leaps)
    market.closes.setClose(security, dayIndex, prices.at(-1)!)
  }
}
