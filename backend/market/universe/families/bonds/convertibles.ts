import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { once } from '@/dictionaries/once'
import {
  accruedInterest,
  netOfTraded,
  netPrice,
  yearsLeft,
  yieldOfTraded,
} from '../../../models/bonds'
import { byDay, DAY } from '../../../models/walk'
import { fraction, hash } from '../../../random'
import { round } from '../../../round'
import { keyOf, type Security } from '../../../security'
import { calendarOf, dayOfDate, orNextOpen } from '../../../time/calendar'
import type { Family, Ground, Member } from '../../family'
import { withFreeName } from '../../names'
import { isLatecomer } from '../../newShares'
import { bondOf, companyIssuer, type Programme } from './bondIssues'
import { bondFields, PAR, rounded } from './bondRecords'

const exchanges: Record<string, { first: number; type: string; suffix: string; word: string }> = {
  XSHG: { first: 110080, type: 'D.CCF', suffix: 'SH', word: '转债' },
  XSHE: { first: 123030, type: 'D.CCF', suffix: 'SZ', word: '转债' },
  NEEQ: { first: 810001, type: 'D.CCF.BJ', suffix: 'BJ', word: '定转' },
}

const programme: Programme = {
  bondClass: 'QTXYZ',
  category: 516,
  count: 0,
  months: [72],
  issuers: [],
  name: '',
}

/** Named after two characters of its company, the first ones if nobody else has them. */
const nameParts = [
  [0, 1],
  [0, 2],
  [1, 2],
] as const

function nameOf({ name }: Security, word: string, attempt: number): string {
  const [first, second] = nameParts[attempt] ?? [0, 1]
  return name[first]! + name[second]! + (nameParts[attempt] ? word : word[0]! + (attempt - 1))
}

const { indexAt } = calendarOf('china')

/** Days from an issue to its place in the lists, and to the next issue, which gets that place once the bond has ended. */
const [LISTED_AFTER, NEXT_AFTER] = [30, 2162]

function convertibleOf(share: Security, index: number, ground: Ground, taken: Set<string>): Member {
  const { first, type, suffix, word } = exchanges[share.market]!
  const seed = hash(share.seed, 21)
  const today = dayOfDate(ground.date)
  // The same day, whatever today is, until the next one takes its place.
  const turn = (today + Math.floor(fraction(seed, 1) * NEXT_AFTER)) % NEXT_AFTER
  const issued = today - LISTED_AFTER - turn
  const leaves = issued + NEXT_AFTER + LISTED_AFTER - 1
  const conversion = {
    underlying: keyOf(share),
    strike: round(share.base * (0.8 + fraction(seed, 2) * 0.5), 2),
  }
  const bond = once(() => ({
    ...bondOf(
      { programme, seed, issued, leaves, months: 72, issuer: companyIssuer(share) },
      ground,
    ),
    coupon: round(0.5 + fraction(seed, 3) * 1.5, 1),
    couponType: 'GX' as const,
    isTradedFull: true,
    clause: 'SH' as const,
  }))
  return {
    code: String(first + index),
    market: share.market,
    type,
    ...withFreeName((attempt) => ({ name: nameOf(share, word, attempt) }), taken),
    gilCode: `${first + index}.${suffix}`,
    marker: SecurityFlag.ConvertibleBond,
    ...conversion,
    listed: orNextOpen(issued),
    bond,
    pricing() {
      const [terms, sharePrice] = [bond(), ground.priceOf(keyOf(share))]
      const choice = 28 + fraction(seed, 4) * 24
      const dayOf = (minute: number) => Math.floor(minute / DAY)
      const holdingOn = byDay((day) => ({
        shares: PAR / ground.conversionPriceOn(conversion, indexAt(day)),
        // The choice between shares and payments comes to be worth nothing in the last year.
        choice: choice * Math.sqrt(Math.min(1, yearsLeft(terms, day))),
      }))
      const asBond = (minute: number) =>
        netPrice(terms, ground.bonds.fairYield(terms, minute), dayOf(minute)) +
        accruedInterest(terms, dayOf(minute))
      return {
        issuedAt: { 0: PAR },
        fields: {
          ...bondFields(terms),
          straight_bond_value: (minute) => round(asBond(minute), 3),
          straight_bond_premium_rate: (minute, last) => round((last / asBond(minute) - 1) * 100, 2),
          net_price: (minute, last) => round(netOfTraded(terms, last, dayOf(minute)), 3),
          last_yield_ratio: (minute, last) => rounded(yieldOfTraded(terms, last, dayOf(minute))),
        },
        // Worth its shares or its payments, whichever is more, and most above both where they are equal.
        price(minute) {
          const holding = holdingOn(dayOf(minute))
          const [shares, payments] = [holding.shares * sharePrice(minute), asBond(minute)]
          return (shares + payments + Math.sqrt((shares - payments) ** 2 + holding.choice ** 2)) / 2
        },
      }
    },
  }
}

/** Every twelfth company has one; in Beijing only a few. */
export const convertibles: Family = {
  market: 'XSHG',
  type: 'D.CCF',
  kind: 'convertible',
  category: 516,
  members(ground) {
    const shares = ground.all.filter(
      (share) => share.region >= 0 && share.type !== 'ESB' && !isLatecomer(share),
    )
    const taken = new Set<string>()
    return Object.keys(exchanges).flatMap((market) =>
      shares
        .filter((share) => share.market === market)
        .filter((_, index) => index % (market === 'NEEQ' ? 48 : 12) === 5)
        .slice(0, 600)
        // Whoever was not listed by then or is in trouble has none, and leaves the others their codes and names.
        .flatMap((share, index) => {
          const convertible = convertibleOf(share, index, ground, taken)
          const isIssued = convertible.listed! > share.listed && !share.name.startsWith('*')
          return isIssued ? convertible : []
        }),
    )
  },
}
