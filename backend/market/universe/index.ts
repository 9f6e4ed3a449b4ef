import { byDay } from '../models/walk'
import { hash, hashText } from '../random'
import { keyOf, typeCodeOf, type Security } from '../security'
import { dateOfDay, dayOfDate } from '../time/calendar'
import { kindOf, splitCode, type Draft } from './draft'
import type { Family, Ground, Member } from './family'
import { finish } from './finish'
import { fundDrafts, openFundDrafts } from './funds'
import { indexDrafts } from './indices'
import { markLosses, markTwins } from './markers'
import { companionOf, draftOf, pricingOf } from './members'
import { isLatecomer, nameNewShares, newDaysUntil } from './newShares'
import { americanDrafts, hongKongDrafts } from './overseas'
import { dollarShareDrafts, newShareDrafts, shareDrafts } from './shares'

export interface UniverseOptions {
  seed: number
  /** A shares. */
  securities: number
  /** The date on which the newest listings trade for the first time. */
  date: number
}

/** The securities that walk by themselves. */
function allDrafts({ seed, securities, date }: UniverseOptions): Draft[] {
  const shares = shareDrafts(seed, securities)
  return [
    ...shares,
    ...dollarShareDrafts(shares),
    ...indexDrafts(seed),
    ...fundDrafts(seed),
    ...hongKongDrafts(seed, shares),
    ...americanDrafts(seed),
    ...openFundDrafts(seed),
    // Last, as each day brings another one: a place in this list is an id.
    ...newShareDrafts(seed, securities, newDaysUntil(dayOfDate(date)), shares),
  ]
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
  /** All that are listed at present. */
  all: readonly Security[]
  /** All that have been listed, without the late members that nobody has asked for: a start does without them. */
  listedSoFar: Security[]
  /** Securities listed so far that have not ended. */
  presentSoFar: readonly Security[]
  /** Securities that are listed nowhere and have been asked for. */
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
  relist: (date: number, changes: Family['changes']) => void
  /** Another object whenever a list has changed: what is worked out from the lists is kept under it. */
  readonly edition: object
  /** A member that a family lists, or has listed once. */
  past: (family: Family, member: Member) => Security
  /** What a market's changing family has listed between two days, also what has left the lists since. */
  listedBetween: (market: string, firstDay: number, lastDay: number) => Security[]
  /** The members of a block in their order, family after family. */
  ofBlock: (block: string) => Security[] | undefined
  /** The records beside that of its deals, such as the best quotes. */
  companionsOf: (record: Security) => Security[]
  /** A record's business group, as a security of its own that trades when the record does. */
  groupOf: (record: Security, businessType: number) => Security | undefined
}

/** A list with some of its members in another order, where the first of them stood. */
function gathered(list: readonly Security[], members: readonly Security[]): Security[] {
  const own = new Set(members)
  const first = list.findIndex((one) => own.has(one))
  const others = list.filter((one) => !own.has(one))
  return [...others.slice(0, first), ...members, ...others.slice(first)]
}

const keyIn = (family: Family, { code, market = family.market }: Member) => `${code}.${market}`

export function createUniverse(options: UniverseOptions): Universe {
  const { seed } = options
  const today = dayOfDate(options.date)
  const all: Security[] = []
  const madeSoFar: Security[] = []
  const byKey = new Map<string, Security>()
  const byTypeCode = new Map<string, Security[]>()
  let edition = new Map<string, readonly Security[]>()
  const grounds = new Map<Family, Ground>()
  /** Weak, as are groups: each look at past days makes thousands of securities that nobody needs afterwards. */
  const origins = new WeakMap<Security, [Family, Member]>()
  /** Companions and business groups follow from the members of a day, and are forgotten with it. */
  const companions = new Map<string, Security>()
  let groups = new WeakMap<Security, Security[]>()
  /** Securities that are made anew keep their index: what is held under it does not pile up night after night. */
  const indices = new Map<string, number>()
  const waiting = new Set<Family>()
  /** The present members of families whose members change. */
  const changing = new Map<Family, Set<Security>>()
  const ended = new Set<Security>()
  let [count, namedDay] = [0, 0]

  const isPresent = (security: Security) =>
    !ended.has(security) && !(security.expiry && dayOfDate(security.expiry) < namedDay)

  /** Works something out when it is first read, and again when the lists have changed. */
  function ofEdition<T>(make: () => T): () => T {
    let [madeFor, made]: [object?, T?] = []
    return () => {
      if (madeFor !== edition) [madeFor, made] = [edition, make()]
      return made!
    }
  }
  const present = ofEdition(() => all.filter(isPresent))
  const byId = ofEdition(() => new Map(all.map((security) => [security.id, security])))
  const byGilCode = ofEdition(() => new Map(all.map((security) => [security.gilCode, security])))

  function list(security: Security) {
    all.push(security)
    byKey.set(keyOf(security), security)
    const code = typeCodeOf(security)
    if (!byTypeCode.get(code)?.push(security)) byTypeCode.set(code, [security])
  }

  const seedOf = (key: string) => hash(seed, hashText(key))

  /** Lets a security trade as its family says that it does on its day. */
  function setTrade(security: Security, family: Family, member: Member) {
    const { kind, traits, traitsOn } = draftOf(family, member)
    const { tradesAs } = member
    security.pricing = pricingOf(member)
    if (typeof tradesAs === 'string') security.seed = seedOf(tradesAs)
    if (!traitsOn) {
      security.kind = kindOf({ kind, traits })
      security.tradeOn = undefined
      return
    }
    const { seed: own } = security
    security.tradeOn = byDay((day) => ({
      kind: kindOf({ kind, traits: traitsOn(day) }),
      seed: typeof tradesAs === 'function' ? seedOf(tradesAs(day)) : own,
    }))
    Object.assign(security, security.tradeOn(dayOfDate(grounds.get(family)!.date)))
  }

  function indexFor(name: string): number {
    if (!indices.has(name)) indices.set(name, count++)
    return indices.get(name)!
  }

  function adopt(family: Family, member: Member, index = count++): Security {
    const security = finish(draftOf(family, member), index, seed, today)
    // Members come and go with the date, so their index cannot be the id that watch lists keep.
    security.id =
      member.id ?? String(hashText(keyOf(security)) * 1000 + (hashText(member.code) % 1000))
    setTrade(security, family, member)
    if (member.companions) origins.set(security, [family, member])
    return security
  }

  function listMembers(family: Family, members: Member[] = []) {
    const listed = members.map((member) => adopt(family, member))
    listed.forEach(list)
    if (family.changes) changing.set(family, new Set(listed))
    edition = new Map()
  }

  /** Lists a family's members of another day in their order, where the old ones stood. */
  function replaceMembers(family: Family, members: Member[]) {
    const before = changing.get(family)!
    const now = new Set<Security>()
    for (const member of members) {
      const known = byKey.get(keyIn(family, member))
      const security = known ?? adopt(family, member)
      if (!known) list(security)
      setTrade(security, family, member)
      if (member.companions) origins.set(security, [family, member])
      now.add(security)
    }
    for (const one of before) ended.add(one)
    for (const one of now) ended.delete(one)
    changing.set(family, now)

    const own = [...new Set([...now, ...before])]
    for (const code of new Set(own.map(typeCodeOf))) {
      const ofType = own.filter((one) => typeCodeOf(one) === code)
      byTypeCode.set(code, gathered(byTypeCode.get(code)!, ofType))
    }
    for (const [i, one] of gathered(all, own).entries()) all[i] = one
  }

  /** Lists the late members of one market, or of all. Answers whether there were any. */
  function listLate(market?: string) {
    if (!waiting.size) return false
    const due = [...waiting].filter((family) => (market ?? family.market) === family.market)
    for (const family of due) {
      waiting.delete(family)
      listMembers(family, family.lateMembers!(grounds.get(family)!))
    }
    return due.length > 0
  }

  function makeCompanion(key: string): Security | undefined {
    const { code, market } = splitCode(key)
    const ending = /\.[A-Z]+$/.exec(code)?.[0]
    if (!ending || ending === '.T') return undefined
    const record = universe.find(`${code.slice(0, -ending.length)}.T.${market}`)
    const [family, member] = (record && origins.get(record)) ?? []
    const found = member && companionOf(member, record!, ending)
    if (!found) return undefined
    const { id, gilCode } = record!
    const companion = adopt(family!, { ...found, id, gilCode }, indexFor(key))
    companions.set(key, companion)
    return companion
  }

  function make(key: string): Security | undefined {
    const { code, market } = splitCode(key)
    for (const [family, ground] of grounds) {
      const member = family.market === market ? family.memberOf?.(code, ground) : undefined
      if (member) return adopt(family, member)
    }
    const late = universe.findLate?.(key)
    return late && { ...late, index: count++ }
  }

  const universe: Universe = {
    get all() {
      listLate()
      return present()
    },
    listedSoFar: all,
    get presentSoFar() {
      return present()
    },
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
      const found = byKey.get(key) ?? companions.get(key)
      if (found) return found
      if (listLate(splitCode(key).market)) return universe.find(key)
      const alias = aliases.find(([pattern]) => pattern.test(key))
      if (alias) return universe.find(key.replace(...alias))
      const made = make(key)
      if (!made) return makeCompanion(key)
      byKey.set(key, made)
      madeSoFar.push(made)
      return made
    },
    ofMarket(marketCode) {
      listLate(marketCode.split('.', 1)[0])
      let members = edition.get(marketCode)
      if (!members) {
        members = [...byTypeCode].flatMap(([code, ofType]) =>
          code === marketCode || code.startsWith(`${marketCode}.`) ? ofType.filter(isPresent) : [],
        )
        edition.set(marketCode, members)
      }
      return members
    },
    enlist(family, ground) {
      universe.families.push(family)
      grounds.set(family, ground)
      if (family.lateMembers) waiting.add(family)
      listMembers(family, family.members?.(ground))
    },
    relist(date, changes) {
      for (const [family, ground] of grounds) {
        if (family.changes !== changes) continue
        ground.date = date
        // Late members that nobody has asked for yet will be those of the day on which somebody does.
        if (!waiting.has(family))
          replaceMembers(family, (family.members ?? family.lateMembers)!(ground))
      }
      companions.clear()
      groups = new WeakMap()
      edition = new Map()
    },
    past(family, member) {
      const key = keyIn(family, member)
      return byKey.get(key) ?? adopt(family, member, indexFor(key))
    },
    listedBetween(market, firstDay, lastDay) {
      const [family, ground] = [...grounds].find(
        ([one]) => one.membersSince && one.market === market,
      )!
      const members = family.membersSince!({ ...ground, date: dateOfDay(lastDay) }, firstDay)
      return members.map((member) => universe.past(family, member))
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
      edition = new Map()
      nameNewShares(newShares, day)
      universe.relist(dateOfDay(day), 'byDay')
    },
    get edition() {
      return edition
    },
    companionsOf(record) {
      const [, member] = origins.get(record) ?? []
      const keys = Object.keys(member?.companions?.() ?? {}).map((ending) =>
        keyOf({ ...record, code: record.code.replace(/\.T$/, ending) }),
      )
      return keys.flatMap((key) => universe.find(key) ?? [])
    },
    groupOf(record, businessType) {
      const pricing = record.pricing?.()
      const price = pricing?.groups?.[businessType]
      if (!price) return undefined
      if (price === pricing.price) return record
      let ofRecord = groups.get(record)
      if (!ofRecord) groups.set(record, (ofRecord = []))
      const issuedAt = { 0: pricing.issuedAt?.[businessType] }
      const own = { price, lever: pricing.lever, issuedAt }
      return (ofRecord[businessType] ??= {
        ...record,
        index: indexFor(`${keyOf(record)} ${businessType}`),
        record,
        pricing: () => own,
      })
    },
  }

  for (const draft of allDrafts(options)) list(finish(draft, count++, seed, today))
  const newShares = all.filter(isLatecomer)
  universe.turnTo(today)
  markLosses(all)
  markTwins(all, byKey)
  return universe
}
