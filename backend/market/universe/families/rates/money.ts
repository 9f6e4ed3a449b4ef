import { NO_VALUE } from '@/contract/security'
import { tenorDays } from '@/dictionaries/format/tenors'
import type { Curve, MoneyRateName } from '../../../models/curves'
import { Lever } from '../../../models/lever'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { calendarOf, dayOfDate } from '../../../time/calendar'
import { lastDayOf } from '../../../time/moments'
import { tradeRules } from '../../../time/rules'
import { readRows } from '../../draft'
import type { Family, GroupMoment, Member } from '../../family'

const shiborTerms = readRows(`
  ON 隔夜
  1W 1周
  2W 2周
  1M 1个月
  3M 3个月
  6M 6个月
  9M 9个月
  1Y 1年
`)

const daysOf = (term: string) => Math.max(1, tenorDays(term))

/** The groups whose last price is a mean of the latest fixings, with their number. */
const shiborMeans = { 2: 5, 3: 10, 4: 20, 5: 120 }

const meanOfFixings =
  (price: Series, count: number) =>
  ({ minute }: GroupMoment) => {
    const { days, indexAt } = calendarOf('china')
    const today = indexAt(Math.floor(minute / DAY))
    let sum = 0
    // A fixing bears the minute in which it is made, and has the price of its end.
    for (let ago = 0; ago < count; ago++)
      sum += price(days[today - ago]! * DAY + (minute % DAY) + 1)
    return { last_px: round(sum / count) }
  }

const shibor: Family = {
  market: 'MMCFES',
  type: 'CBSA',
  typeNames: { CBSA: 'SHIBOR' },
  kind: 'shibor',
  category: 309,
  members: ({ curves }) =>
    shiborTerms.map(([term = '', name]) => ({
      code: `CNYSHIBOR${term}`,
      name: `SHIBOR${name}`,
      pricing() {
        const price = curves.moneyRate('shibor', daysOf(term))
        return {
          price,
          groups: Object.fromEntries([1, ...Object.keys(shiborMeans)].map((type) => [type, price])),
          groupFields: Object.fromEntries(
            Object.entries(shiborMeans).map(([type, days]) => [type, meanOfFixings(price, days)]),
          ),
          fields: { business_term: term, contract_type: term === 'ON' ? 'O/N' : term },
        }
      },
    })),
}

/** Code, term, name and the amount of a day in units of 100 million. */
const repoRows = readRows(`
  DR001 1D 存款类隔夜回购 21000
  DR007 7D 存款类7天回购 1100
  DR014 14D 存款类14天回购 160
  R001 1D 隔夜质押式回购 58000
  R007 7D 7天质押式回购 7200
  R014 14D 14天质押式回购 1300
  R021 21D 21天质押式回购 240
  R1M 1M 1个月质押式回购 190
`)

const repoRate = (code: string) => (code.startsWith('D') ? 'bankRepo' : 'repo')

/** Rates at which banks deal with one another all day, some per cent above a rate of the curve. */
const dealtRates = (
  [type, typeName]: [string, string],
  rows: string[][],
  rateOf: (code: string) => [MoneyRateName, above: number],
): Family => ({
  market: 'MMCFES',
  type,
  typeNames: { [type]: typeName },
  kind: 'moneyRate',
  category: 522,
  members: ({ curves, walks, meanOf }) =>
    rows.map(([code = '', term = '', name = '', amount]) => ({
      code,
      name,
      traits: { volume: Number(amount) * 1e8 },
      pricing() {
        const [base, above] = rateOf(code)
        const rate = curves.moneyRate(base, daysOf(term))
        const own = walks(code, 0.012, 2, 'yuan')
        // A price set by hand reaches the mean through the deals alone.
        const lever = new Lever()
        const price = (minute: number) => rate(minute) + above + own(minute) + lever.at(minute)
        return {
          price,
          lever,
          groups: { 1: price, 2: meanOf(`${code}.MMCFES`) },
          // Boards read the day's mean from the group's opening price.
          groupFields: { 2: ({ mean }) => ({ open_px: round(mean ?? NO_VALUE) }) },
          fields: { business_term: term, contract_type: code },
        }
      },
    })),
})

const loanRows = readRows(`
  IBO001 1D 隔夜同业拆借 3100
  IBO007 7D 7天同业拆借 420
  IBO014 14D 14天同业拆借 38
  IBO021 21D 21天同业拆借 9
  IBO1M 1M 1个月同业拆借 22
  IBO3M 3M 3个月同业拆借 12
`)

const outrightRows = readRows(`
  OR001 1D 隔夜买断式回购 190
  OR007 7D 7天买断式回购 85
  OR014 14D 14天买断式回购 21
  OR021 21D 21天买断式回购 6
  OR1M 1M 1个月买断式回购 8
`)

const loans = dealtRates(['CCD', '同业拆借'], loanRows, () => ['shibor', 0.02])
const outrightRepos = dealtRates(['OR', '买断式回购'], outrightRows, () => ['repo', 0.03])

const repos: Family = {
  ...dealtRates(['CPR', '质押式回购'], repoRows, (code) => [repoRate(code), 0]),
  blockOf: (block) =>
    block === 'REPO.R.XBMM'
      ? repoRows.flatMap(([code = '']) => (code.startsWith('R') ? code : []))
      : undefined,
}

/** The morning's repos, fixed at its end. */
const repoFixings: Family = {
  market: 'MMCFES',
  type: 'CBR',
  typeNames: { CBR: '回购定盘利率', CBRD: '银银间回购定盘利率' },
  kind: 'repoFixing',
  category: 309,
  members: ({ priceOf }) =>
    repoRows
      .filter(([, term = '']) => daysOf(term) <= 14)
      .map(([code = '', , name]) => ({
        code: `F${code}`,
        type: repoRate(code) === 'repo' ? 'CBR' : 'CBRD',
        name: `${name}定盘`,
        pricing() {
          const price = priceOf(`${code}.MMCFES`)
          return { price, groups: { 1: price, 2: price }, fields: { business_term: `F${code}` } }
        },
      })),
}

const LOAN_STEP = 0.05
/** Banks let their swaps go so far before they follow. */
const LOAN_PATIENCE = 0.15
const FIRST_LOAN_RATE = dayOfDate(20190820)

/** A rate that is fixed once a month, and then mostly stays: else it takes the step nearest to where its swaps begin. */
function loanRate(swaps: Curve['at']): Series {
  const { days, indexAt } = calendarOf('china')
  const fixings = new Map<number, number>()
  const fixingBefore = (dayIndex: number) => lastDayOf(tradeRules.loanPrime, dayIndex)

  function fixedOn(dayIndex: number): number {
    const known = fixings.get(dayIndex)
    if (known !== undefined) return known
    const wanted = swaps(0.25, days[dayIndex]! * DAY)
    const isFirst = days[dayIndex]! <= FIRST_LOAN_RATE
    const before = isFirst ? -Infinity : fixedOn(fixingBefore(dayIndex - 1))
    const isNear = Math.abs(wanted - before) < LOAN_PATIENCE
    const rate = isNear ? before : Math.round(wanted / LOAN_STEP) * LOAN_STEP
    fixings.set(dayIndex, rate)
    return rate
  }
  return (minute) => fixedOn(fixingBefore(indexAt(Math.floor(minute / DAY))))
}

/** Banks' rates for their best borrowers. */
const loanPrimeRates: Family = {
  market: 'MMCFES',
  type: 'CLRQ',
  typeNames: { CLRQ: '贷款市场报价利率' },
  kind: 'loanPrime',
  category: 309,
  members: ({ curves }) =>
    (['LPR1Y', 'LPR5Y'] as const).map((code) => ({
      code,
      name: code === 'LPR1Y' ? '1年期LPR' : '5年期以上LPR',
      listed: FIRST_LOAN_RATE,
      pricing: () => ({
        price: loanRate(curves.swapCurve(code)),
        fields: { business_term: code.slice(3) },
      }),
    })),
}

/** By their days: how much is lent for a term beside what is lent overnight. */
const exchangeTerms: [days: number, part: number][] = [
  [1, 1],
  [2, 0.04],
  [3, 0.03],
  [4, 0.02],
  [7, 0.1],
  [14, 0.012],
  [28, 0.006],
  [91, 0.0008],
  [182, 0.0002],
]

const exchangeRepos: Family = {
  market: 'XSHG',
  type: 'D.REPO',
  kind: 'repo',
  category: 522,
  members: ({ curves, walks }) =>
    exchangeTerms.flatMap(([days, part], index) =>
      [
        { market: 'XSHG', code: String(204000 + days), letters: 'GC', volume: 1.6e10 },
        { market: 'XSHE', code: String(131800 + index), letters: 'R-', volume: 1.8e9 },
      ].map(({ market, code, letters, volume }): Member => ({
        market,
        code,
        name: letters + String(days).padStart(3, '0'),
        traits: { volume: Math.round(volume * part) },
        pricing() {
          const rate = curves.moneyRate('repo', days)
          // Savers' money comes and goes by the hour, and moves the shortest terms most.
          const savers = walks('savers', 0.09, 1, 'yuan')
          const own = walks(`repo ${code}`, 0.012, 1, 'yuan')
          return {
            price: (minute) => rate(minute) + savers(minute) / Math.sqrt(days) + own(minute),
          }
        },
      })),
    ),
}

/** The rates that trade come first: a market's date is that of its first security. */
export const moneyFamilies = [
  repos,
  loans,
  outrightRepos,
  shibor,
  repoFixings,
  loanPrimeRates,
  exchangeRepos,
]
