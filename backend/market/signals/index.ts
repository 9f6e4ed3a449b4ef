import { BOND_DEVIATION } from '@/contract/signals'
import type { Market } from '../index'
import type { Security } from '../security'
import { auctionSignals } from './auction'
import { bondDeviations } from './bondDeviations'
import { limitSignals } from './limits'
import { lookFor } from './looks'
import { sectorPatterns, sharePatterns } from './patterns'
import type { Detector, Signal } from './signal'

/** What is watched in some markets. Nothing of it is computed before one of its types is asked for. */
interface Watch {
  /** The day of all begins with that of the first one. */
  markets: string[]
  brings: (type: number) => boolean
  includes: (security: Security) => boolean
  detectors: Detector[]
}

const watches: Watch[] = [
  {
    markets: ['XSHG', 'XSHE'],
    brings: (type) => type !== BOND_DEVIATION,
    includes: ({ region }) => region >= 0,
    detectors: [auctionSignals, limitSignals, lookFor(sharePatterns)],
  },
  {
    markets: ['XBHS'],
    brings: (type) => type !== BOND_DEVIATION,
    includes: ({ parts }) => !!parts?.().length,
    detectors: [lookFor(sectorPatterns)],
  },
  {
    markets: ['BONDCFES', 'XSHG', 'XSHE'],
    brings: (type) => type === BOND_DEVIATION,
    // The few bonds that deal all the time are what valuations are made from.
    includes: ({ bond, kind }) => !!bond && kind.deals > 0,
    detectors: [bondDeviations],
  },
]

const byTime = (a: Signal, b: Signal) =>
  a.time - b.time || a.security.index - b.security.index || a.type - b.type

/** One watch in one market. It only grows within a day, so that what was told stays told. */
function openStream(market: Market, name: string, { markets, includes, detectors }: Watch) {
  const members = market.universe.ofMarket(name).filter(includes)
  const leader = market.universe.ofMarket(markets[0]!).find(includes)
  let day = { dayIndex: -1, minutes: 0, signals: [] as Signal[] }

  return () => {
    if (!members.length) return []
    const { dayIndex, date, elapsed, rule } = market.moment(members[0]!)
    if (leader && market.moment(leader).date > date) return []
    if (dayIndex !== day.dayIndex) day = { dayIndex, minutes: 0, signals: [] }
    const to = Math.min(rule.minutes, Math.floor(elapsed / 60_000) + 1)
    if (to > day.minutes) {
      const stretch = { market, members, dayIndex, from: day.minutes, to, earlier: day.signals }
      day.signals = day.signals.concat(detectors.flatMap((detect) => detect(stretch)))
      day.minutes = to
    }
    return day.signals
  }
}

const streams = new WeakMap<Market, Map<string, () => Signal[]>>()

function streamOf(market: Market, name: string, watch: Watch) {
  const own = streams.get(market) ?? new Map<string, () => Signal[]>()
  const key = `${name} ${watches.indexOf(watch)}`
  if (!own.has(key)) streams.set(market, own.set(key, openStream(market, name, watch)))
  return own.get(key)!()
}

/** The day's signals of some types in each of some markets, from a time until now, oldest first. */
export function signalsOf(
  market: Market,
  wanted: Iterable<[market: string, types: readonly number[]]>,
  after = 0,
): Signal[] {
  const now = market.clock.now()
  return [...wanted]
    .flatMap(([name, types]) =>
      watches
        .filter(({ markets, brings }) => markets.includes(name) && types.some(brings))
        .flatMap((watch) =>
          streamOf(market, name, watch).filter(
            ({ time, type }) => time > after && time <= now && types.includes(type),
          ),
        ),
    )
    .sort(byTime)
}
