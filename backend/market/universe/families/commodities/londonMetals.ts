import { thirdWednesday } from '../../../models/lastDays'
import { byName, DAY, YEAR, type Series } from '../../../models/walk'
import { calendarOf, dateOfDay, dayOfDate } from '../../../time/calendar'
import { monthDigits, monthOfDate } from '../../../time/months'
import { tradeRules } from '../../../time/rules'
import { readRows } from '../../draft'
import type { Family, Ground, Member, OwnField, Pricing } from '../../family'
import { carryOf } from './varieties'
import { isWorldFuture, tradeIn } from './worldFutures'

/** Letters, name, commodity and its factor. */
const varieties = readRows(`
  CAD 铜 copper 1
  AHD 铝 aluminium 1
  PBD 铅 lead 1
  ZSD 锌 zinc 1
  NID 镍 nickel 1
  SND 锡 tin 1
  COD 钴 cobalt 1
  AAD 铝合金 alloy 1
  NAD 北美特种铝合金 alloy 1.06
  SCD 废钢 scrap 1
  HCD 离岸钢 chineseCoil 1
  SRD 钢筋 rebar 1
  HUD 普氏钢 americanCoil 1
`)

/** Steel has neither a cash price nor a place in the ring. */
const steels = ['SCD', 'HCD', 'SRD', 'HUD']

/** The end of the code, that of the type, the name, and the share of the electronic market's volume. */
const modes = readRows(`
  IQ Q 综合 1.9
  S S 电子盘 1
  I I 电话 0.7
  R1 R Ring1 0.03
  R2 R Ring2 0.07
  R3 R Ring3 0.02
  K1 R Kerb1 0.03
  K2 R Kerb2 0.05
`)

/** The end of the code, the name, and the minute of the trading day at which the price is announced, in Beijing. */
const announcements = [
  ['OF', '官方报价', 21 * 60],
  ['UN', '非官方报价', DAY + 15],
] as const

const { days, indexAt } = calendarOf(tradeRules.londonMetal.region)

/** All prices go in half dollars. */
const STEP = 0.5
const TRAITS = { tick: STEP, rule: 'londonMetal' } as const

interface Term {
  code: string
  name: string
  years: (minute: number) => number
  /** The last day of a month. */
  expiry?: number
  /** The volume on a day as a part of that of three months. */
  shareOn: (day: number) => number
  isInRing?: boolean
}

const CASH_SHARE = 0.5
const cash: Term = {
  code: 'C',
  name: '现货',
  years: () => 0,
  shareOn: () => CASH_SHARE,
  isInRing: true,
}
const rolling: Term[] = [
  { code: '3M', name: '3个月', years: () => 0.25, shareOn: () => 1, isInRing: true },
  { code: '15M', name: '15个月', years: () => 1.25, shareOn: () => 0.3 },
]

/** The month that is delivered next. */
function nextOn(day: number): number {
  const now = monthOfDate(dateOfDay(day))
  return now + Number(thirdWednesday(now) < day)
}

function monthTerm(month: number): Term {
  const lastDay = thirdWednesday(month)
  const code = monthDigits(month)
  return {
    code,
    name: code,
    years: (minute) => Math.max(0, lastDay * DAY - minute) / YEAR,
    expiry: dateOfDay(lastDay),
    // The nearer it is, the more it is traded.
    shareOn: (day) => 0.7 / Math.max(1, month - nextOn(day) + 1),
  }
}

/** A price that stands from one announcement to the next, over weekends too; it is the offer. */
function announced(price: Series, at: number): Pricing {
  const offer: Series = (minute) =>
    price(days[indexAt(Math.floor((minute - at) / DAY))]! * DAY + at)
  const side =
    (below: number): OwnField =>
    (minute) =>
      `${((Math.round(offer(minute) / STEP) - below) * STEP).toFixed(2)},0,0,0`
  return { price: offer, fields: { bid_grp: side(2), offer_grp: side(0) } }
}

function productsOf([letters = '', name, metal = '', factor]: string[], ground: Ground) {
  const isSteel = steels.includes(letters)
  const next = nextOn(dayOfDate(ground.date))
  const months = [next, next + 1, next + 2].map(monthTerm)
  const { spot, lever } = ground.commodities(metal)
  const carry = carryOf(metal, ground)
  const priceOf =
    ({ years }: Term): Series =>
    (minute) =>
      spot(minute) * Number(factor) * (1 + carry(minute) * years(minute))
  const type = `FC.${letters.slice(0, 2)}`
  const traitsOf = byName((share: number) => ({ ...TRAITS, ...tradeIn(letters, share) }))

  const ofTerm = (term: Term): Member[] => [
    ...modes
      .filter(([, kind]) => kind !== 'R' || (term.isInRing && !isSteel))
      .map(([ending, kind, mode, share]) => ({
        code: `${letters}.${term.code}.${ending}`,
        type: `${type}.${kind}`,
        name: name + term.name + mode,
        expiry: term.expiry,
        traitsOn: (day: number) => traitsOf(term.shareOn(day) * Number(share)),
        // All of a metal is busy on the same days.
        tradesAs: `${letters}.3M.S.XLME`,
        pricing: () => ({ lever, price: priceOf(term) }),
      })),
    ...announcements.map(([ending, title, at]) => ({
      code: `${letters}.${term.code}.${ending}`,
      type: `${type}.O`,
      name: name + term.name + title,
      expiry: term.expiry,
      traits: { ...TRAITS, volume: 0 },
      pricing: () => announced(priceOf(term), at),
    })),
  ]
  if (isSteel) return [...rolling, ...months].flatMap(ofTerm)

  const basis: Member = {
    code: `${letters}.C-3M.S`,
    type: `${type}.S`,
    name: `${name}现货/3个月价差`,
    traits: { ...TRAITS, isSigned: true, ...tradeIn(letters, CASH_SHARE) },
    pricing: () => ({ price: (minute) => priceOf(cash)(minute) - priceOf(rolling[0]!)(minute) }),
  }
  return [...[cash, ...rolling, ...months].flatMap(ofTerm), basis]
}

/** London's contracts in all their ways of trading, beside the few that stand among the world's futures. */
export const londonMetals: Family = {
  market: 'XLME',
  type: 'FC',
  kind: 'worldFuture',
  category: 610,
  changes: 'byDay',
  lateMembers: (ground) =>
    varieties.flatMap((row) => productsOf(row, ground)).filter(({ code }) => !isWorldFuture(code)),
}
