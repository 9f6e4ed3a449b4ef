/*
 * Turns the records of a fund into labelled lines of text cells. Fixed sets of figures go through
 * rule lists of label, field and an optional way of writing, which linesOf applies to one record.
 * Performance by period and by year is built with cellOf instead, each change beside its rank in
 * brackets. Nothing is kept between calls, and the records passed in stay unchanged.
 */
import {
  type Cell,
  cellOf,
  change,
  type Figures,
  type Line,
  type LineRule,
  linesOf,
} from '../figures/lines'

export const rankOf = (rank: Figures[string]): Cell => ({ text: `(${cellOf(rank).text})` })

const netValueRules: readonly LineRule[] = [
  ['最新日期', 'newdate'],
  ['最新净值', 'latestnetworth', { decimals: 4 }],
  ['最新涨幅', 'latestincrease', change],
  ['累计净值', 'accumulatednet', { decimals: 4 }],
]

const incomeRules: readonly LineRule[] = [
  ['最新日期', 'annuadate'],
  ['7日年化收益率', 'annualization', change],
  ['万份收益', 'profit', { decimals: 4 }],
]

export const latestLines = (row: Figures, isCurrencyFund: boolean) =>
  linesOf(isCurrencyFund ? incomeRules : netValueRules, row)

/** Periods by the beginnings of their fields. */
const periods = {
  month: '近一月',
  tmonth: '近三月',
  smonth: '近六月',
  year: '近一年',
  tyear: '近三年',
  fyear: '近五年',
  est: '成立以来',
  ann: '年化收益',
}

/**
 * Field names are joined from a key of periods and a fixed ending: tmonth reads tmonthupanddown
 * and tmonthranking. The order of those keys is the order of the lines.
 */
export const periodLines = (row: Figures): Line[] =>
  Object.entries(periods).map(([period, name]) => ({
    name,
    cells: [cellOf(row[`${period}upanddown`], change), rankOf(row[`${period}ranking`])],
  }))

export const yearLines = (rows: readonly Figures[] = []): Line[] =>
  rows.map(({ date, ngr, ranking }) => ({
    name: cellOf(date).text,
    cells: [cellOf(ngr, change), rankOf(ranking)],
  }))

const surveyRules: readonly LineRule[] = [
  ['成立日期', 'establishdate'],
  ['到期日期', 'expiredate'],
  ['投资类型', 'investmenttype'],
  ['类型说明', 'typedescription'],
  ['最新规模', 'latestscale'],
  ['申赎状态', 'redemptionstatus'],
  ['基金经理', 'fundmanager'],
  ['基金公司', 'fundcompany'],
  ['基金托管人', 'fundtrustee'],
]

export function surveyLines(row: Figures) {
  // Written as an amount here, since the rule for latestscale has no writing of its own and
  // receives finished text with the date in brackets.
  const scale = cellOf(row.latestscale, { isAmount: true }).text
  return linesOf(surveyRules, {
    ...row,
    latestscale: `${scale}(${cellOf(row.latestscaledate).text})`,
  })
}

/** What stands below a fund's name. */
export function traitsOf({ risk, timeofestablishment, modeofoperation, investmenttype }: Figures) {
  // 中 becomes 中风险, while a level that already contains 风险 stays as it is.
  const level = risk && !String(risk).includes('风险') ? `${risk}风险` : risk
  return [level, timeofestablishment, modeofoperation, investmenttype].map(
    (one) => cellOf(one).text,
  )
}
