import { unitOf } from '../history/closes'
import { hash, sequence } from '../random'
import { isOption, type Security } from '../security'
import { onStep } from '../steps'
import { minuteAfter, type Span } from '../time/moments'
import { hoursOn } from '../time/rules'
import { lastDealOf } from '../trading/deals'
import { beatsPerMinute } from './beats'
import type { DayPath } from './paths'
import { shapeOf, USUAL } from './shapes'
import { dayVolume } from './volumes'

/**
 * A price of its own every `stride` minutes and at each close, to which those between lead, and a trade at every beat;
 * an option has some in every minute.
 */
function fillBusyDay(
  path: DayPath,
  security: Security,
  dayIndex: number,
  spans: Span[],
  stride: number,
) {
  const { prices, volumes, turnovers } = path
  const { kind } = security
  const { price } = security.pricing!()
  const unit = unitOf(security)
  const priceAt = (minute: number) => onStep(security, Math.round(price(minute) * unit))
  prices[0] = priceAt(spans[0]!.open)
  path.reopenings = new Map()
  for (const { open, close, before } of spans) {
    let latest = before ? priceAt(open) : prices[0]
    let next = latest
    if (before) path.reopenings.set(before, latest)
    for (let minute = open + 1, i = before + 1; minute <= close; minute++, i++) {
      const left = (close - minute) % stride
      if (left === stride - 1 || i === before + 1) next = priceAt(minute + left)
      latest = left ? onStep(security, Math.round(latest + (next - latest) / (left + 1))) : next
      prices[i] = latest
    }
  }

  if (!kind.volume) return
  const rule = hoursOn(security, dayIndex)
  const shape = shapeOf(rule)
  const random = sequence(hash(security.seed, dayIndex, 85))
  const lotsAMinute = dayVolume(security, dayIndex, 0) / kind.lot / prices.length
  const worth = kind.multiplier / unit
  let [volume, turnover] = [0, 0]
  for (let i = 0; i < prices.length; i++) {
    // An opening without an auction is one deal as any other, and no minute.
    const beats = i || rule.auction ? beatsPerMinute : 1
    const lots = lotsAMinute * shape[i]! * (0.35 + random() * random() * 3.6)
    // Other prices are compared with each other within a minute.
    const least = isOption(security) ? 1 : beats
    // Little more than the least is never quite the same. Math.hypot takes a fifth of a long history.
    const traded =
      Math.round(Math.sqrt(least ** 2 + ((lots * beats) / beatsPerMinute) ** 2)) * kind.lot
    volumes[i] = volume += traded
    turnovers[i] = turnover += (traded * worth * (prices[i]! + prices[i && i - 1]!)) / 2
  }
}

/** A deal now and then; in between, the last one's price stands. */
function fillQuietDay(path: DayPath, security: Security, dayIndex: number, spans: Span[]) {
  const { prices, volumes, turnovers } = path
  const { kind } = security
  const { price } = security.pricing!()
  const unit = unitOf(security)
  const random = sequence(hash(security.seed, dayIndex, 85))
  const last = lastDealOf(security, dayIndex)
  const lotsADeal = dayVolume(security, dayIndex, 0) / kind.lot / (1 + last * kind.deals)
  // A deal in every minute stands for all of that minute's.
  const shape = kind.deals < 1 ? undefined : shapeOf(hoursOn(security, dayIndex))
  let [latest, volume, turnover] = [0, 0, 0]
  // What is only quoted stands there from the opening.
  if (!kind.volume) latest = prices[0] = Math.round(price(spans[0]!.open) * unit)
  for (let i = 1; i < prices.length; i++) {
    if (i === last || (i < last && random() < kind.deals)) {
      latest = Math.round(price(minuteAfter(spans, i)) * unit)
      // The day opens with its first deal.
      if (kind.volume && !volume) prices.fill(latest, 0, i)
      const amount = random()
      const lots = shape
        ? ((lotsADeal * shape[i]!) / USUAL) * (0.3 + 2.1 * amount ** 2)
        : lotsADeal * (0.1 + 1.8 * amount)
      const traded = Math.ceil(lots) * kind.lot
      volume += traded
      turnover += (traded * latest * kind.multiplier) / unit
    }
    prices[i] = latest
    volumes[i] = volume
    turnovers[i] = turnover
  }
}

/** A mean of prices moves as they do, from deal to deal: the first one opens the day, and the last one closes it. */
function standBetweenDeals({ prices, volumes }: DayPath) {
  const end = prices.length - 1
  const first = volumes.findIndex((volume) => volume > 0)
  const last = volumes.indexOf(volumes[end]!)
  prices.fill(prices[end]!, last)
  if (first > 0) prices.fill(prices[first]!, 0, first)
  for (let i = 1; i < last; i++) if (volumes[i] === volumes[i - 1]) prices[i] = prices[i - 1]!
}

/** A variety's index trades what its months do, at its own price. */
export function tradeAsMonths(
  path: DayPath,
  security: Security,
  volumeAt: (point: number) => number,
) {
  const { prices, volumes, turnovers } = path
  for (let i = 0; i < prices.length; i++) volumes[i] = volumeAt(i)
  standBetweenDeals(path)
  const worth = security.kind.multiplier / unitOf(security)
  let turnover = 0
  for (let i = 0; i < prices.length; i++) {
    const traded = volumes[i]! - (i && volumes[i - 1]!)
    turnovers[i] = turnover += (traded * worth * (prices[i]! + prices[i && i - 1]!)) / 2
  }
}

/** What the deals of a day have cost on the mean until each minute; before the first one, its price. */
export const meansOf = ({ prices, volumes, turnovers }: DayPath, security: Security) =>
  volumes.map((volume, i) =>
    volume ? turnovers[i]! / volume / security.kind.multiplier : prices[i]! / unitOf(security),
  )

/** Below zero the seller pays: that is turnover as well, while the mean price has a sign. */
function countMoney(path: DayPath, security: Security) {
  const { turnovers } = path
  path.means = meansOf(path, security)
  let [money, before] = [0, 0]
  for (let i = 0; i < turnovers.length; i++) {
    const sum = turnovers[i]!
    turnovers[i] = money += Math.abs(sum - before)
    before = sum
  }
}

/** Prices, volumes and turnovers of a security whose price is a function of the models. */
export function fillPricedDay(
  path: DayPath,
  security: Security,
  dayIndex: number,
  spans: Span[],
  stride: number,
) {
  path.volumes.fill(0)
  path.turnovers.fill(0)
  const fill = security.kind.deals ? fillQuietDay : fillBusyDay
  fill(path, security, dayIndex, spans, stride)
  const { isSigned, volume } = security.kind
  if (isSigned && volume && path.prices.some((price) => price < 0)) countMoney(path, security)
}
