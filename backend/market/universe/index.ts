import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { deviation, fraction, hash, hashText } from '../random'
import { keyOf, typeCodeOf, type Security } from '../security'
import { companyOf } from '../shares'
import { calendarOf, dayOfDate, orNextOpen } from '../time/calendar'
import { kindOf, splitCode, type Draft } from './draft'
import type { Family, Ground, Member } from './family'
import { fundDrafts, openFundDrafts } from './funds'
import { indexDrafts } from './indices'
import { companionOf, draftOf, once, pricingOf } from './members'
import { americanDrafts, hongKongDrafts } from './overseas'
import { concepts, regions } from './sectors'
import { dollarShareDrafts, isWellKnown, shareDrafts } from './shares'

export interface UniverseOptions {
  seed: number
  /** A shares. */
  securities: number
  /** The date on which the newest listings trade for the first time. */
  date: number
}

/** The securities that walk by themselves. */
function allDrafts({ seed, securities }: UniverseOptions): Draft[] {
  const shares = shareDrafts(seed, securities)
  return [
    ...shares,
    ...dollarShareDrafts(shares),
    ...indexDrafts(seed),
    ...fundDrafts(seed),
    ...hongKongDrafts(seed, shares),
    ...americanDrafts(seed),
    ...openFundDrafts(seed),
  ]
}

const isShare = (draft: Draft) =>
  draft.industry !== undefined &&
  (draft.category < 104 || draft.category === 106 || draft.category === 107)

/** Flags that stand beside a stock's name: margin trading, and Stock Connect, which Beijing is no part of. */
function shareMarker({ market, type }: Draft, own: number) {
  if (type === 'ESB') return 0
  const isConnected = market !== 'NEEQ' && fraction(own, 52) < 0.45
  return (fraction(own, 51) < 0.7 ? 4 : 0) + (isConnected ? 16 : 0)
}

const none: number[] = []

const conceptsOf = (own: number) => [
  hash(own, 57) % concepts.length,
  hash(own, 58) % concepts.length,
  hash(own, 59) % concepts.length,
]

const firstDay = dayOfDate(20040101)

/** A fixed end, or companies would be listed a little later each day. */
const lastDay = dayOfDate(20261201)

/** Kinds that came to the exchanges later than the others. */
const beginnings: Partial<Record<string, number>> = {
  KSH: 20190722,
  LXJJ: 20190722,
  'EM.LOF': 20041220,
  'EM.ETF': 20050223,
  'CB.RET': 20210621,
}

function listingDay({ listed, industry, type }: Draft, own: number, present: number): number {
  if (listed) return listed
  const beginning = beginnings[type]
  if (industry === undefined && !beginning) return firstDay
  const today = Math.min(present, lastDay)
  // Most have been listed for long, and a few came every month.
  const age = fraction(own, 53)
  const oldest = beginning ? dayOfDate(beginning) : firstDay
  return orNextOpen(Math.floor(today - (today - oldest) * Math.sqrt(age)))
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
    marker: Number(draft.marker ?? 0) + (share ? shareMarker(draft, own) : 0),
    listed: listingDay(draft, own, today),
    shares,
    floating: Math.round(shares * (0.45 + fraction(own, 55) * 0.55)),
    industry: draft.industry ?? -1,
    region: share ? (draft.region ?? hash(own, 56) % regions.length) : -1,
    concepts: share ? (draft.concepts ?? conceptsOf(own)) : none,
    underlying: draft.underlying,
    expiry: draft.expiry,
    strike: draft.strike,
    call: draft.call,
    parts: draft.parts,
    bond: draft.bond,
    fund: draft.fund,
    pricing: undefined,
    record: undefined,
  }
}

/** From then on a company that earns nothing yet joins the growth layer when it is listed. */
const growthLayerBegan = dayOfDate(20250713)

/** Nobody lends money on a company in trouble, and one that loses money bears the badge of its layer. */
function markLosses(securities: Security[]) {
  for (const security of securities) {
    if (security.name.startsWith('*ST')) security.marker = 0
    else if (security.type === 'KSH' && companyOf(security).earningsPerShare < 0)
      security.marker += security.listed < growthLayerBegan ? 262144 : 524288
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

/** So many companies took turns in being new, until each trading day began to list another one. */
const NEW_SHARES = 20

/** New shares of the growth boards; their names say so for their first five days. Answers what names them on a day. */
function listNewShares(securities: Security[], today: number) {
  const { days, indexAt } = calendarOf('china')
  const [present, first] = [indexAt(today), indexAt(lastDay)]
  const coming = securities
    .filter((one) => one.kind.hasLateSession && !isWellKnown(keyOf(one)))
    .reverse()
  const shares = new Map<Security, number>()
  for (let day = Math.min(first, present - NEW_SHARES + 1); day <= present; day++) {
    const round = Math.max(0, Math.floor((day - first) / NEW_SHARES))
    const share = coming[round * NEW_SHARES + ((day - 1) % NEW_SHARES)]
    if (!share) continue
    share.listed = days[day]!
    share.company = share.name
    shares.set(share, day)
  }
  return (day: number) => {
    const dayIndex = indexAt(day)
    for (const [share, listed] of shares) {
      const [name, age] = [share.company!, dayIndex - listed]
      share.name = age < 1 ? `N${name.slice(0, 3)}` : age < 5 ? `C${name.slice(0, 3)}` : name
    }
  }
}

/** Other keys of a security: other time zones, other ways to trade it, the vendor's endings. */
const aliases: [RegExp, string][] = [
  [/\.RDNQ(?:AS|EU|NA)$/, '.RDNQ'],
  [/\.XHKG-S[SZ]$/, '.XHKG-M'],
  [/\.OF$/, '.QPLRVT'],
  [/\.SS$/, '.XSHG'],
  [/\.SZ$/, '.XSHE'],
]

export interface Universe {
  /** All that are listed. */
  all: Security[]
  /** The same for a start, which does without the late members. */
  listedSoFar: Security[]
  /** Those that are listed nowhere and have been asked for. */
  madeSoFar: Security[]
  /** Finds a security by its key; what is listed nowhere is made when it is first asked for. */
  find: (key: string) => Security | undefined
  /** Makes securities that come into being while the market runs. */
  findLate?: (key: string) => Omit<Security, 'index'> | undefined
  byId: Map<string, Security>
  byGilCode: Map<string, Security>
  /** By the market alone ("XSHG") or with a type, which may be the beginning of one ("XSHG.D"). */
  ofMarket: (marketCode: string) => readonly Security[]
  byTypeCode: Map<string, Security[]>
  families: Family[]
  /** Names new shares as on a day. */
  turnTo: (day: number) => void
  enlist: (family: Family, ground: Ground) => void
  /** Lists what is new on a date; what is known stays the same security and trades as it does from now on. */
  relist: (date: number) => void
  /** The members of a block in their order, family after family. */
  ofBlock: (block: string) => Security[] | undefined
  /** A record's business group, as a security of its own that trades when the record does. */
  groupOf: (record: Security, businessType: number) => Security | undefined
}

export function createUniverse(options: UniverseOptions): Universe {
  const { seed } = options
  const today = dayOfDate(options.date)
  const all: Security[] = []
  const madeSoFar: Security[] = []
  const byKey = new Map<string, Security>()
  const byTypeCode = new Map<string, Security[]>()
  const marketLists = new Map<string, Security[]>()
  const grounds = new Map<Family, Ground>()
  const origins = new Map<Security, [Family, Member]>()
  const groups = new Map<Security, Security[]>()
  const waiting = new Set<Family>()
  /** The members of families that change by the month, and those that have left their lists. */
  const monthly = new Map<Family, Set<Security>>()
  const ended = new Set<Security>()
  // A start need not wait for these; they are first read when all families are in.
  const byId = once(() => new Map(all.map((security) => [security.id, security])))
  const byGilCode = once(() => new Map(all.map((security) => [security.gilCode, security])))
  let [count, namedDay] = [0, 0]

  const isOver = ({ expiry }: Security) => expiry !== undefined && dayOfDate(expiry) < namedDay

  function list(security: Security) {
    all.push(security)
    byKey.set(keyOf(security), security)
    const code = typeCodeOf(security)
    if (!byTypeCode.get(code)?.push(security)) byTypeCode.set(code, [security])
  }

  function adopt(family: Family, member: Member): Security {
    const security = finish(draftOf(family, member), count++, seed, today)
    // Members come and go with the date, so their index cannot be the id that watch lists keep.
    security.id =
      member.id ?? String(hashText(keyOf(security)) * 1000 + (hashText(member.code) % 1000))
    security.pricing = pricingOf(member)
    if (member.tradesAs) security.seed = hash(seed, hashText(member.tradesAs))
    if (member.companions) origins.set(security, [family, member])
    return security
  }

  /** Lists the late members of one market, or of all. Answers whether there were any. */
  function listLate(market?: string) {
    if (!waiting.size) return false
    const due = [...waiting].filter((family) => (market ?? family.market) === family.market)
    for (const family of due) {
      waiting.delete(family)
      for (const member of family.lateMembers!(grounds.get(family)!)) list(adopt(family, member))
      marketLists.clear()
    }
    return due.length > 0
  }

  function makeCompanion(code: string, market: string): Security | undefined {
    const ending = /\.[A-Z]+$/.exec(code)?.[0]
    if (!ending || ending === '.T') return undefined
    const record = universe.find(`${code.slice(0, -ending.length)}.T.${market}`)
    const [family, member] = (record && origins.get(record)) ?? []
    const companion = member && companionOf(member, record!, ending)
    return companion && adopt(family!, { ...companion, id: record!.id, gilCode: record!.gilCode })
  }

  function make(key: string): Security | undefined {
    const { code, market } = splitCode(key)
    for (const [family, ground] of grounds) {
      const member = family.market === market ? family.memberOf?.(code, ground) : undefined
      if (member) return adopt(family, member)
    }
    const late = universe.findLate?.(key)
    return late ? { ...late, index: count++ } : makeCompanion(code, market)
  }

  const universe: Universe = {
    get all() {
      listLate()
      return all
    },
    listedSoFar: all,
    madeSoFar,
    byTypeCode,
    get byId() {
      listLate()
      return byId()
    },
    get byGilCode() {
      listLate()
      return byGilCode()
    },
    families: [],
    find(key) {
      const found = byKey.get(key)
      if (found) return found
      if (listLate(splitCode(key).market)) return universe.find(key)
      const alias = aliases.find(([pattern]) => pattern.test(key))
      if (alias) return universe.find(key.replace(...alias))
      const made = make(key)
      if (made) {
        byKey.set(key, made)
        madeSoFar.push(made)
      }
      return made
    },
    ofMarket(marketCode) {
      listLate(marketCode.split('.', 1)[0])
      let members = marketLists.get(marketCode)
      if (!members) {
        members = [...byTypeCode].flatMap(([code, ofType]) =>
          code === marketCode || code.startsWith(`${marketCode}.`)
            ? ofType.filter((one) => !ended.has(one) && !isOver(one))
            : [],
        )
        marketLists.set(marketCode, members)
      }
      return members
    },
    enlist(family, ground) {
      universe.families.push(family)
      grounds.set(family, ground)
      if (family.lateMembers) waiting.add(family)
      const members = (family.members?.(ground) ?? []).map((member) => adopt(family, member))
      members.forEach(list)
      if (family.changesByMonth) monthly.set(family, new Set(members))
      marketLists.clear()
    },
    relist(date) {
      for (const [family, ground] of grounds) {
        if (!family.changesByMonth) continue
        const before = monthly.get(family)!
        const now = family.members!({ ...ground, date }).map((member) => {
          const fresh = adopt(family, member)
          const known = byKey.get(keyOf(fresh))
          if (!known) list(fresh)
          const { kind, seed, pricing } = fresh
          return known ? Object.assign(known, { kind, seed, pricing }) : fresh
        })
        monthly.set(family, new Set(now))
        for (const one of before) ended.add(one)
        for (const one of now) ended.delete(one)
      }
      marketLists.clear()
    },
    ofBlock(block) {
      let members: Security[] | undefined
      for (const [family, ground] of grounds) {
        const codes = family.blockOf?.(block, ground)
        const own = codes?.flatMap((code) => universe.find(`${code}.${family.market}`) ?? [])
        if (own) members = [...(members ?? []), ...own]
      }
      return members
    },
    turnTo(day) {
      if (day === namedDay) return
      namedDay = day
      marketLists.clear()
      nameNewShares(day)
    },
    groupOf(record, businessType) {
      const pricing = record.pricing?.()
      const price = pricing?.groups?.[businessType]
      if (!price) return undefined
      if (price === pricing.price) return record
      let ofRecord = groups.get(record)
      if (!ofRecord) groups.set(record, (ofRecord = []))
      const own = { price, lever: pricing.lever }
      return (ofRecord[businessType] ??= { ...record, index: count++, record, pricing: () => own })
    },
  }

  for (const draft of allDrafts(options)) list(finish(draft, count++, seed, today))
  const nameNewShares = listNewShares(all, today)
  universe.turnTo(today)
  markLosses(all)
  markTwins(all, byKey)
  return universe
}
