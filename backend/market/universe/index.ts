import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { dayOfDate } from '../calendar'
import { deviation, fraction, hash, hashText } from '../random'
import { keyOf, typeCodeOf, type Security } from '../security'
import { convertibleDrafts, exchangeBondDrafts, interbankBondDrafts } from './bonds'
import { kindOf, type Draft } from './draft'
import { fundDrafts, openFundDrafts } from './funds'
import { futureDrafts, worldFutureDrafts } from './futures'
import { indexDrafts, plateDrafts } from './indices'
import { optionDrafts } from './options'
import { americanDrafts, hongKongDrafts } from './overseas'
import { rateDrafts } from './rates'
import { concepts, regions } from './sectors'
import { dollarShareDrafts, shareDrafts } from './shares'

export interface UniverseOptions {
  seed: number
  /** A shares. */
  securities: number
  /** The date on which the newest listings trade for the first time. */
  date: number
}

function allDrafts({ seed, securities, date }: UniverseOptions): Draft[] {
  const shares = shareDrafts(seed, securities)
  const futures = futureDrafts(seed, date)
  const funds = fundDrafts(seed)
  const indices = indexDrafts(seed)
  const drafts = [
    ...shares,
    ...dollarShareDrafts(shares),
    ...indices,
    ...plateDrafts(seed),
    ...funds,
    ...convertibleDrafts(seed, shares),
    ...exchangeBondDrafts(seed, shares),
    ...futures,
    ...worldFutureDrafts(seed),
    ...hongKongDrafts(seed, shares),
    ...americanDrafts(seed),
    ...interbankBondDrafts(seed),
    ...rateDrafts(),
    ...openFundDrafts(seed),
  ]
  const underlyings = new Map(drafts.map((draft) => [`${draft.code}.${draft.market}`, draft]))
  return [...drafts, ...optionDrafts(date, (key) => underlyings.get(key))]
}

const isShare = (draft: Draft) =>
  draft.industry !== undefined &&
  (draft.category < 104 || draft.category === 106 || draft.category === 107)

/** Flags that stand beside a stock's name: margin trading, Stock Connect. */
const shareMarker = (own: number) =>
  (fraction(own, 51) < 0.7 ? 4 : 0) + (fraction(own, 52) < 0.45 ? 16 : 0)

const none: number[] = []

const conceptsOf = (own: number) => [
  hash(own, 57) % concepts.length,
  hash(own, 58) % concepts.length,
  hash(own, 59) % concepts.length,
]

const firstDay = dayOfDate(20040101)

function listingDay(draft: Draft, own: number, today: number): number {
  if (draft.listed) return draft.listed
  if (draft.industry === undefined) return firstDay
  // Most companies have been listed for long, and a few come every month.
  const age = fraction(own, 53)
  const oldest = draft.type === 'KSH' || draft.type === 'LXJJ' ? dayOfDate(20190722) : firstDay
  return Math.floor(today - (today - oldest) * Math.sqrt(age))
}

function finish(draft: Draft, index: number, seed: number, today: number): Security {
  const { code, market, type } = draft
  const own = hash(seed, hashText(`${code}.${market}`))
  const share = isShare(draft)
  const shares =
    draft.shares ??
    (draft.industry === undefined ? 0 : Math.round(6e8 * Math.exp(deviation(own, 54) * 0.9)))
  return {
    index,
    code,
    market,
    type,
    name: draft.name,
    kind: kindOf(draft),
    base: draft.base,
    seed: own,
    id: draft.id ?? String(1_000_000 + index),
    gilCode: draft.gilCode ?? `${code}.${gilCodeMap[market]?.marketCode ?? market}`,
    category: draft.category,
    marker: Number(draft.marker ?? 0) + (share ? shareMarker(own) : 0),
    listed: listingDay(draft, own, today),
    shares,
    floating: Math.round(shares * (0.45 + fraction(own, 55) * 0.55)),
    industry: draft.industry ?? -1,
    region: share ? hash(own, 56) % regions.length : -1,
    concepts: share ? conceptsOf(own) : none,
    underlying: draft.underlying,
    expiry: draft.expiry,
    strike: draft.strike,
    call: draft.call,
  }
}

/** A share that is also listed in Hong Kong, or as a B share, bears a flag for it. */
function markTwins(securities: Security[], byKey: Map<string, Security>) {
  for (const { market, type, underlying } of securities) {
    const flag = market === 'XHKG-M' ? 256 : type === 'ESB' ? 512 : 0
    const share = flag && underlying ? byKey.get(underlying) : undefined
    if (share) share.marker += flag
  }
}

/** Three shares trade for the first time on the day the market opens; their names say so. */
function listNewShares(securities: Security[], today: number) {
  const candidates = securities.filter(({ type }) => type === 'KSH' || type === 'ESA.GEM')
  for (const security of candidates.slice(-3)) {
    security.listed = today
    security.name = `N${security.name.slice(0, 3)}`
  }
}

/** Records that a security has besides its trades: quotes, parity, valuation, other time zones. */
const companions: [RegExp, string][] = [
  [/\.(?:Q|CPR|B|V|RV|S)\.(FXCFES|AUCFES|BONDCFES)$/, '.T.$1'],
  [/\.RDNQ(?:AS|EU|NA)$/, '.RDNQ'],
  [/\.XHKG-S[SZ]$/, '.XHKG-M'],
  [/\.OF$/, '.QPLRVT'],
  [/\.SS$/, '.XSHG'],
  [/\.SZ$/, '.XSHE'],
]

export interface Universe {
  all: Security[]
  /** Finds a security by its key; companion records lead to the one they accompany. */
  find: (key: string) => Security | undefined
  /** Makes securities that come into being while the market runs. */
  findLate?: (key: string) => Security | undefined
  byId: Map<string, Security>
  byGilCode: Map<string, Security>
  /** By the market alone ("XSHG") or with a type, which may be the beginning of one ("XSHG.D"). */
  ofMarket: (marketCode: string) => readonly Security[]
  byTypeCode: Map<string, Security[]>
}

export function createUniverse(options: UniverseOptions): Universe {
  const today = dayOfDate(options.date)
  const all = allDrafts(options).map((draft, index) => finish(draft, index, options.seed, today))
  listNewShares(all, today)

  const byKey = new Map(all.map((security) => [keyOf(security), security]))
  markTwins(all, byKey)
  const byTypeCode = new Map<string, Security[]>()
  for (const security of all) {
    const code = typeCodeOf(security)
    const group = byTypeCode.get(code)
    if (group) group.push(security)
    else byTypeCode.set(code, [security])
  }
  const groups = new Map<string, Security[]>()

  const universe: Universe = {
    all,
    byTypeCode,
    byId: new Map(all.map((security) => [security.id, security])),
    byGilCode: new Map(all.map((security) => [security.gilCode, security])),
    find(key) {
      const found = byKey.get(key)
      if (found) return found
      const companion = companions.find(([pattern]) => pattern.test(key))
      if (companion) return byKey.get(key.replace(...companion))
      const late = universe.findLate?.(key)
      if (late) {
        all.push(late)
        byKey.set(key, late)
      }
      return late
    },
    ofMarket(marketCode) {
      let group = groups.get(marketCode)
      if (!group) {
        group = [...byTypeCode].flatMap(([code, members]) =>
          code === marketCode || code.startsWith(`${marketCode}.`) ? members : [],
        )
        groups.set(marketCode, group)
      }
      return group
    },
  }
  return universe
}
