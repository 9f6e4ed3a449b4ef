import type { OptionType } from '@/dictionaries/curves/options'
import { listingFrom, listingOf } from '../../../models/futures'
import { lastDayOfOption } from '../../../models/lastDays'
import { european, greeks, onForward } from '../../../models/optionFormulas'
import { createOption } from '../../../models/options'
import { byDay, byName, DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { calendarOf, dateOfDay, dayOfDate } from '../../../time/calendar'
import { monthDigits, monthOfDate } from '../../../time/months'
import { readRows, splitCode, steppedBy } from '../../draft'
import type { Family, Ground, Member, OwnField, Pricing } from '../../family'
import { monthKey } from '../commodities/futures'
import { commodityOf } from '../commodities/varieties'

/**
 * Underlying, its name, market, type, step between strikes, smallest change of the price, units of a contract, and
 * the variety whose months they follow or else the number from which its codes count.
 */
const rows = readRows(`
  510050.XSHG 50ETF XSHO O.ETF 0.05 0.0001 10000 10000000
  510300.XSHG 300ETF XSHO O.ETF 0.1 0.0001 10000 11000000
  159919.XSHE 沪深300ETF XSZO O.ETF 0.1 0.0001 10000 90000000
  000300.XSHG 沪深300 CCFX-O O.IO 100 0.2 100 IF
  CU888.XSGE 沪铜 XSGE-O O.CU 1000 2 5 CU
  AU888.XSGE 沪金 XSGE-O O.AU 8 0.02 1000 AU
  M9888.XDCE 豆粕 XDCE-O O.M 50 0.5 10 M
  SR888.XZCE 白糖 XZCE-O O.SR 100 0.5 10 SR
  SC888.XINE 原油 XINE-O O.SC 10 0.05 1000 SC
`)

/** Underlyings whose options are listed late. */
const lateRows = readRows(`
  000016.XSHG 上证50 CCFX-O O.HO 50 0.2 100 IH
  000852.XSHG 中证1000 CCFX-O O.MO 100 0.2 100 IM
  AL888.XSGE 沪铝 XSGE-O O.AL 200 1 5 AL
  AG888.XSGE 沪银 XSGE-O O.AG 100 0.5 15 AG
  RU888.XSGE 橡胶 XSGE-O O.RU 250 1 10 RU
  I9888.XDCE 铁矿石 XDCE-O O.I 20 0.1 100 I
  C9888.XDCE 玉米 XDCE-O O.C 40 0.5 10 C
  CF888.XZCE 棉花 XZCE-O O.CF 200 1 5 CF
  TA888.XZCE PTA XZCE-O O.TA 50 0.5 5 TA
  SI888.XGFE 工业硅 XGFE-O O.SI 200 1 5 SI
  LC888.XGFE 碳酸锂 XGFE-O O.LC 2000 10 1 LC
`)

export const optionVarieties = [...rows, ...lateRows].map(([, name, market, type]) => ({
  name,
  market,
  type,
}))

/** The options of one last day. */
interface Group {
  /** The one that gives their last day. */
  month: number
  /** Zhengzhou's series options end two months before the regular ones on their future. */
  isSeries?: boolean
  /** By how much a dividend has raised the units of a contract, and lowered its strike. */
  adjusted?: number
}

const isLiving = (market: string, month: number, today: number) =>
  lastDayOfOption(market, month) >= today

/** Options on commodities end in the month before their future's. The nearest futures have some. */
const commodityGroups = (market: string, variety: string, today: number): Group[] =>
  listingOf(variety, today)
    .months.filter(({ month }) => isLiving(market, month, today))
    .slice(0, 4)

/** Funds and indices have options of the months that index futures have, each until its own last day. */
function indexGroups(market: string, today: number): readonly Group[] {
  const now = monthOfDate(dateOfDay(today))
  return listingFrom('IF', isLiving(market, now, today) ? now - 1 : now).months
}

const SERIES_BEFORE = 2

/** Groups that some underlyings have beside the usual ones: one at a time, until it ends. */
const lateGroups: Partial<Record<string, (today: number) => Group>> = {
  'SR888.XZCE': (today) => {
    const months = listingOf('SR', today).months.map(({ month }) => month - SERIES_BEFORE)
    return { month: months.find((month) => isLiving('XZCE-O', month, today))!, isSeries: true }
  },
  '510050.XSHG': (today) => {
    const now = monthOfDate(dateOfDay(today))
    const endOfQuarter = now + 2 - (now % 3)
    const month = isLiving('XSHO', endOfQuarter, today) ? endOfQuarter : endOfQuarter + 3
    return { month, adjusted: 1.0163 }
  },
}

/** Months that no chain reaches beyond, so that all that stands in one has been listed. */
const LONGEST_LIFE = 9

/** So many strikes above and below a close. */
const REACH = 5

/** The options on one index have one surface, whatever they are written on. */
const indexOfFund: Record<string, string> = {
  '510050.XSHG': '000016.XSHG',
  '510300.XSHG': '000300.XSHG',
  '159919.XSHE': '000300.XSHG',
}

/** "IO2701-C-3500" on these markets, "CU2701C70000" on the others. */
const withDashes = ['CCFX-O', 'XDCE-O', 'XGFE-O']

/** So many codes are kept for each month: for a call and a put at every strike, and for the adjusted ones. */
const CODES_OF_A_MONTH = 1000
const ADJUSTED_CODES = 500
const FIRST_MONTH = 2026 * 12

/** A contract keeps its number for good, whatever else is listed beside it. */
const numberOf = (month: number, strikes: number, isCall: boolean, isAdjusted: boolean) =>
  (month - FIRST_MONTH) * CODES_OF_A_MONTH +
  Number(isAdjusted) * ADJUSTED_CODES +
  strikes * 2 -
  Number(isCall)

interface Contract {
  strike: number
  isCall: boolean
  lastDay: number
  decimals: number
  tick: number
  /** The keys of what the option is exercised into, and of what gives its forward. */
  delivers: string
  follows: string
  isOnFuture: boolean
  /** American, but priced as a European one all the same. */
  isOnCommodity: boolean
  surface: string
}

function pricingOf(contract: Contract, ground: Ground): Pricing {
  const { strike, isCall, lastDay, decimals, tick } = contract
  const type: OptionType = isCall ? 'call' : 'put'
  const optionOn = (underlying: Series) =>
    createOption({
      ...contract,
      expiry: lastDay * DAY + 900,
      underlying,
      surface: ground.surfaces(contract.surface),
      curve: ground.curves.of('CNY'),
    })
  const atLeastATick =
    (worth: Series): Series =>
    (minute) =>
      Math.max(tick, worth(minute))
  const option = optionOn(ground.priceOf(contract.follows))
  const price = atLeastATick((minute) => option.price(minute))

  const model = contract.isOnFuture ? onForward(european) : european
  /** What its forward costs now, also within a minute: so each figure follows from those beside it. */
  const followed = () => ground.lastOf(contract.follows)
  const sensitivities = Object.entries(greeks).map(([name, read]): [string, OwnField] => [
    name,
    (minute) => {
      const terms = { ...option.inputs(minute, followed()), strike, type, foreignRate: 0 }
      return round(read(model, terms), 6)
    },
  ])
  const spot = () => ground.lastOf(contract.delivers)
  const gain = () => (spot() - strike) * (isCall ? 1 : -1)
  const inner = () => round(Math.max(0, gain()), decimals)
  /** How far the underlying must move until the price is earned. */
  const premium = (last: number) => (last - gain()) / spot()
  const theory: OwnField = (minute) =>
    round(Math.max(tick, option.price(minute, followed())), decimals)

  return {
    price,
    // What their future is settled at makes theirs: so both change alike.
    settlement: contract.isOnCommodity
      ? atLeastATick(optionOn(ground.meanOf(contract.follows)).price)
      : undefined,
    fields: {
      underlying: splitCode(contract.delivers).code,
      exercise_type: contract.isOnCommodity ? 'A' : 'E',
      ...Object.fromEntries(sensitivities),
      implied_volatility: (minute) => round(option.inputs(minute, followed()).volatility),
      option_price: theory,
      theo_price: theory,
      inner_value: inner,
      time_value: (_, last) => round(last - inner(), decimals),
      call_put_rate: (_, last) => round(premium(last)),
      premium_rate: (_, last) => round(premium(last) * 100, 2),
      leverage: (_, last) => round(spot() / last, 2),
      remain_days: (minute) => Math.max(0, lastDay - Math.floor(minute / DAY)),
    },
  }
}

const { days, indexAt } = calendarOf('china')

type CloseOf = (dayIndex: number) => number

/** All strikes around the closes between two days: so none leaves before its last day, wherever the price goes. */
function strikesBetween(listed: number, today: number, step: number, closeOf: CloseOf): number[] {
  let [least, most] = [Infinity, -Infinity]
  for (let dayIndex = indexAt(listed); dayIndex <= indexAt(today - 1); dayIndex++) {
    const middle = Math.round(closeOf(dayIndex) / step)
    least = Math.min(least, middle - REACH)
    most = Math.max(most, middle + REACH)
  }
  return Array.from({ length: most - least + 1 }, (_, above) => least + above)
}

/** The mean of the five closes before a day: so nothing that happens on a day changes what it deals. */
const meansBefore = (closeOf: CloseOf) =>
  byDay((day) => {
    const before = indexAt(day - 1)
    return [0, 1, 2, 3, 4].reduce((sum, ago) => sum + closeOf(before - ago), 0) / 5
  })

/** With fewer lots a day, a price would not follow its underlying within the minute. */
const LEAST_LOTS = 2000

/** The lots that are usual on a day: most of them near the price of the underlying, and shortly before the end. */
const lotsOf = (strikesAway: number, daysLeft: number) =>
  Math.max(LEAST_LOTS, Math.round(9e4 / Math.max(1, daysLeft / 30) / (1 + strikesAway ** 2 / 3)))

function chainOf(row: string[], ground: Ground, special?: Group): Member[] {
  const [on = '', name, market = '', type = '', ...rest] = row
  const [step = 0, , units = 0, codes] = rest.map(Number)
  const stepped = steppedBy(rest[1]!)
  const variety = codes ? undefined : rest.at(-1)!
  const { kind, category } = ground.find(on)!
  const isOnCommodity = category === 610
  const today = dayOfDate(ground.date)
  const surface = isOnCommodity ? commodityOf(variety!) : (indexOfFund[on] ?? on)
  const price = ground.priceOf(on)
  const closeOf = byName((dayIndex: number) => price(days[dayIndex]! * DAY + 900))
  const usualOn = meansBefore(closeOf)
  const dash = withDashes.includes(market) ? '-' : ''
  const members: Member[] = []
  const groups = special
    ? [special]
    : isOnCommodity
      ? commodityGroups(market, variety!, today)
      : indexGroups(market, today)

  for (const { month, isSeries, adjusted } of groups) {
    const written = isSeries ? month + SERIES_BEFORE : month
    const listed = lastDayOfOption(market, month - LONGEST_LIFE)
    const lastDay = lastDayOfOption(market, month)
    const allStrikes = strikesBetween(listed, today, step, closeOf)
    const follows = variety ? monthKey(variety, written) : on
    const delivers = isOnCommodity ? follows : on
    const stem = isOnCommodity ? splitCode(follows).code : type.slice(2) + monthDigits(month)
    const multiplier = Math.round(units * (adjusted ?? 1))
    const traitsOf = byName((volume: number) => ({
      rule: kind.rule,
      ...stepped,
      multiplier,
      volume,
    }))
    for (const isCall of [true, false]) {
      for (const strikes of allStrikes) {
        const strike = round((strikes * step) / (adjusted ?? 1), 3)
        const terms = { strike, isCall, lastDay, ...stepped, delivers, follows, surface }
        const mark = isSeries ? '系列' : adjusted ? 'A' : ''
        members.push({
          code: codes
            ? String(codes + numberOf(month, strikes, isCall, !!adjusted))
            : [isSeries ? `${stem}MS` : stem, isCall ? 'C' : 'P', strike].join(dash),
          market,
          type: isSeries ? `MS.${variety}` : type,
          name: `${name}${isCall ? '购' : '沽'}${(written % 12) + 1}月${strike}${mark}`,
          category: codes ? 702 : isOnCommodity ? 703 : 704,
          traitsOn: (day) => traitsOf(lotsOf(strikes - usualOn(day) / step, lastDay - day)),
          underlying: on,
          strike,
          call: isCall,
          listed,
          expiry: dateOfDay(lastDay),
          pricing: () => pricingOf({ ...terms, isOnFuture: !codes, isOnCommodity }, ground),
        })
      }
    }
  }
  return members
}

/** The name of an option whose terms a dividend has changed ends in "A". */
export const isAdjusted = ({ name }: Pick<Member, 'name'>) => name.endsWith('A')

export const optionFamilies = [...new Set(optionVarieties.map(({ market }) => market!))].map(
  (market): Family => {
    const own = (all: string[][]) => all.filter((row) => row[2] === market)
    return {
      market,
      type: 'O.ETF',
      kind: 'option',
      category: 702,
      changes: 'byDay',
      // Strikes lie around the price of what the options are written on, for which a start need not wait.
      lateMembers: (ground) => [
        ...own(rows).flatMap((row) => chainOf(row, ground)),
        ...own(rows).flatMap((row) => {
          const group = lateGroups[row[0]!]?.(dayOfDate(ground.date))
          return group ? chainOf(row, ground, group) : []
        }),
        ...own(lateRows).flatMap((row) => chainOf(row, ground)),
      ],
    }
  },
)
