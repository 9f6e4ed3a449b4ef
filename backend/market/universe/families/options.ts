/*
 * Writes chains of options on funds, a stock index and commodity futures, and prices them. A row
 * of the table becomes a chain centred on the underlying's present price, with four months, calls
 * and puts, and eleven strikes. The terms of a contract are settled when the chain is built, but
 * its option model is made when its pricing is asked for. From then on the model gives price,
 * volatility and Greeks for a minute, while inner value, premium and leverage are worked out from
 * last prices.
 */
import { getGreeks, type Greek } from '@/dictionaries/curves/options'
import { calendarOf, dateOfDay, dayOfDate } from '../../calendar'
import { dateInMonth, monthDigits, monthOfDate } from '../../models/futures'
import { createOption } from '../../models/options'
import { DAY } from '../../models/walk'
import { round } from '../../round'
import { readRows, splitCode } from '../draft'
import type { Family, Ground, Member, OwnField, Pricing } from '../family'
import { monthKey } from './futures'
import { commodityOf } from './varieties'

/**
 * Underlying, its name, market, type, step between strikes, decimals, units of a contract, the day of
 * the month on which they end, and the variety whose months they follow or else the first code.
 */
const rows = readRows(`
  510050.XSHG 50ETF XSHO O.ETF 0.05 4 10000 24 10006001
  510300.XSHG 300ETF XSHO O.ETF 0.1 4 10000 24 10007001
  159919.XSHE 沪深300ETF XSZO O.ETF 0.1 4 10000 24 90003001
  000300.XSHG 沪深300 CCFX-O O.IO 100 1 100 15 IF
  CU888.XSGE 沪铜 XSGE-O O.CU 1000 0 5 8 CU
  AU888.XSGE 沪金 XSGE-O O.AU 8 2 1000 8 AU
  M9888.XDCE 豆粕 XDCE-O O.M 50 1 10 8 M
  SR888.XZCE 白糖 XZCE-O O.SR 100 1 10 8 SR
  SC888.XINE 原油 XINE-O O.SC 10 2 1000 8 SC
`)

export const optionVarieties = rows.map(([, name, market, type]) => ({ name, market, type }))

const monthsAhead = [1, 2, 3, 6]
const strikeSteps = [-5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5]

/** The options on one index have one surface, whatever they are written on. */
const indexOfFund: Record<string, string> = { '510050.XSHG': '000016.XSHG' }

interface Contract {
  strike: number
  isCall: boolean
  lastDay: number
  decimals: number
  /** The keys of what it is exercised into, and of what gives its forward. */
  delivers: string
  follows: string
  isOnFuture: boolean
  /** It is priced as a European one all the same. */
  isAmerican: boolean
  surface: string
}

function pricingOf(contract: Contract, ground: Ground): Pricing {
  const { strike, isCall, lastDay, decimals } = contract
  // The model takes its expiry in minutes: 900 is 15:00 on the last day.
  const option = createOption({
    ...contract,
    expiry: lastDay * DAY + 900,
    underlying: ground.priceOf(contract.follows),
    surface: ground.surfaces(contract.surface),
    curve: ground.curves.of('CNY'),
  })
  const tick = 10 ** -decimals
  // However worthless the option, its price stays at one tick or more: 0.0001 with four decimals,
  // 1 with none.
  const price = (minute: number) => Math.max(tick, option.price(minute))

  const greek =
    (name: Greek): OwnField =>
    (minute) => {
      // The Greeks use the model's own inputs at that minute, not the last price of the underlying
      // that the fields further down use.
      const { spot, years, volatility, rate } = option.inputs(minute)
      return round(
        getGreeks(name, spot, strike, years, volatility, rate, isCall ? 'call' : 'put'),
        6,
      )
    }
  const spot = () => ground.lastOf(contract.delivers)
  // Negative when exercise would lose money. Inner value cuts it off at zero, but the premium
  // needs the sign.
  const gain = () => (spot() - strike) * (isCall ? 1 : -1)
  const inner = () => round(Math.max(0, gain()), decimals)
  /** How far the underlying must move until the price is earned. */
  const premium = (last: number) => (last - gain()) / spot()
  const theory: OwnField = (minute) => round(price(minute), decimals)

  return {
    price,
    fields: {
      underlying: splitCode(contract.delivers).code,
      exercise_type: contract.isAmerican ? 'A' : 'E',
      delta_index: greek('Delta'),
      gamma_index: greek('Gamma'),
      theta_index: greek('Theta'),
      vega_index: greek('Vega'),
      rho_index: greek('Rho'),
      implied_volatility: (minute) => round(option.inputs(minute).volatility),
      option_price: theory,
      theo_price: theory,
      inner_value: inner,
      // Comes out negative when the last deal was below the inner value.
      time_value: (_, last) => round(last - inner(), decimals),
      // For a call struck at 3 with the underlying at 3.1 and a last price of 0.15, the gain is
      // 0.1 and the premium 0.05 / 3.1, about 0.016. The next field gives the same in per cent,
      // 1.61.
      call_put_rate: (_, last) => round(premium(last)),
      premium_rate: (_, last) => round(premium(last) * 100, 2),
      leverage: (_, last) => round(spot() / last, 2),
      // Stays at zero once the last day has passed.
      remain_days: (minute) => Math.max(0, lastDay - Math.floor(minute / DAY)),
    },
  }
}

/**
 * Builds the 88 contracts of one row. The underlying must already be found in the ground, since
 * its kind, category and price shape the chain.
 */
function chainOf(row: string[], ground: Ground): Member[] {
  const [on = '', name, market, type = '', ...rest] = row
  // A last column of letters becomes NaN here, which is falsy, and so marks a row that follows a
  // variety's months instead of counting up from a first code.
  const [step = 0, decimals = 0, multiplier, day = 0, firstCode] = rest.map(Number)
  const variety = firstCode ? undefined : rest.at(-1)!
  const { kind, category } = ground.find(on)!
  const isOnCommodity = category === 610
  const surface = isOnCommodity ? commodityOf(variety!) : (indexOfFund[on] ?? '000300.XSHG')
  // The nearest whole number of steps to the present price: 3.07 with a step of 0.05 gives 61, so
  // the strikes run from 2.80 to 3.30.
  const middle = Math.round(ground.priceOf(on)(ground.now) / step)
  const { days, indexAt } = calendarOf('china')
  const members: Member[] = []

  for (const ahead of monthsAhead) {
    const month = monthOfDate(ground.date) + ahead
    const lastDay = days[indexAt(dayOfDate(dateInMonth(month, day)))]!
    // There are three cases. A fund option follows and delivers the fund, a commodity option
    // follows and delivers the future of its month, and an index option takes its forward from the
    // future but is settled on the index.
    const follows = variety ? monthKey(variety, month) : on
    const delivers = isOnCommodity ? follows : on
    for (const isCall of [true, false]) {
      for (const steps of strikeSteps) {
        // Strikes are printed in codes and names, so the noise of multiplying by a step such as
        // 0.05 has to go.
        const strike = round((middle + steps) * step)
        const terms = { strike, isCall, lastDay, decimals, delivers, follows, surface }
        // Numbered codes count the members so far, so the order of the three loops fixes them: for
        // the first row, the nearest calls are 10006001 to 10006011 and the puts start at
        // 10006012.
        members.push({
          code: firstCode
            ? String(firstCode + members.length)
            : `${type.slice(2)}${monthDigits(month)}-${isCall ? 'C' : 'P'}-${strike}`,
          market,
          type,
          name: `${name}${isCall ? '购' : '沽'}${(month % 12) + 1}月${strike}`,
          category: firstCode ? 702 : 703,
          traits: {
            rule: kind.rule,
            decimals,
            multiplier,
            volume: 9e4 / ahead / (1 + steps ** 2 / 3),
          },
          underlying: on,
          strike,
          call: isCall,
          listed: dayOfDate(dateInMonth(month - 7, day)),
          expiry: dateOfDay(lastDay),
          pricing: () =>
            pricingOf({ ...terms, isOnFuture: !firstCode, isAmerican: isOnCommodity }, ground),
        })
      }
    }
  }
  return members
}

export const options: Family = {
  market: 'XSHO',
  type: 'O.ETF',
  kind: 'option',
  category: 702,
  members: (ground) => rows.flatMap((row) => chainOf(row, ground)),
}
