/*
 * Builds the lines and bars of a company's fundamentals from flat records of figures. Field names
 * are joined from a beginning and an ending, so the objects that list accounts and ratios decide
 * both what is read and in which order it is shown. The functions keep no state, and a missing
 * figure leaves its line in place.
 */
import { type PlotBar, signedBar } from '@/components/common/plot/barsAndPies'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { words } from '@/dictionaries/words'
import {
  cellOf,
  change,
  type Figures,
  headingOf,
  type Line,
  quarterOf,
  type Writing,
} from '../figures/lines'

/**
 * Also writes the creation terms of exchange-traded funds, so a change here alters those amounts
 * too.
 */
export const amount: Writing = { decimals: 2, isAmount: true, hidesZero: true }

/** Accounts by the beginnings of their fields. */
const accounts = {
  totaloperatingrevenue: '营业总收入',
  operatingprofit: '营业利润',
  netprofit: '净利润',
  netoperatingcashflow: '经营性现金流净额',
  netassets: '净资产',
}

/**
 * Without a record the lines of all accounts still stand, and the second heading turns to dashes.
 */
export const summaryLines = (row: Figures = {}): Line[] => [
  headingOf(
    '财务数据',
    quarterOf(row.newestreportdate),
    Object.keys(row).length ? '同比增速' : '--',
  ),
  ...Object.entries(accounts).map(([field, name]) => ({
    name,
    cells: [
      cellOf(row[`${field}newest`], amount),
      cellOf(row[`${field}ratio`], { ...change, hidesZero: true }),
    ],
  })),
]

const earningsFields = words(`
  epsbeforetwoyear epsbeforeyear epsnewest forecastepsoneyear forecastepstwoyear forecastepsthreeyear
`)

/**
 * Takes the third and fourth characters of the year: 2024 gives 24A when reported and 24E when
 * expected. A missing year leaves the letter alone.
 */
const yearLabel = (year: Figures[string], isExpected: boolean) =>
  String(year ?? '').slice(2, 4) + (isExpected ? 'E' : 'A')

/** Reported years and expected ones. Without any figure, the years around the present one stand empty. */
export function earningsBars(row: Figures, thisYear: number): PlotBar[] {
  // A field counts as held even when it is null; its year then keeps a label over a bar without a
  // value.
  const held = earningsFields.filter((field) => field in row)
  // With 2025 as the present year, the empty bars read 22A, 23A, 24A, 25E, 26E and 27E.
  if (!held.length)
    return earningsFields.map((_, index) => signedBar(yearLabel(thisYear - 3 + index, index > 2)))
  return held.map((field) =>
    signedBar(
      yearLabel(row[`${field}time`], field.startsWith('forecast')),
      row[field] == null ? undefined : formatNumberByPrecision(Number(row[field]), 2),
    ),
  )
}

/** The ratios of each tab, by the beginnings of their fields. */
export const indicatorTabs: { name: string; ratios: Record<string, string> }[] = [
  {
    name: '盈利能力指标',
    ratios: {
      eps: 'EPS',
      bps: 'BPS',
      roa: 'ROA',
      roe: 'ROE',
      gpm: '销售毛利率',
      npm: '销售净利率',
    },
  },
  {
    name: '成长能力指标',
    ratios: { rgr: '营业收入增长率', npg: '净利润增长率', epsRate: 'EPS增长率' },
  },
  {
    name: '偿债能力指标',
    ratios: {
      alr: '资产负债率',
      currentRatio: '流动比率',
      quickRatio: '速动比率',
      cashRatio: '现金比率',
      icr: '利息保障倍数',
    },
  },
]

/**
 * The tab is an index into indicatorTabs and must exist there. For eps the cells come from
 * epsQuarter and epsYear, as delivered, and a missing one becomes empty text.
 */
export function indicatorLines(tab: number, record: Figures, market: string): Line[] {
  const delivered = (field: string) => String(record[field] ?? '')
  return [
    headingOf('', delivered('quarter'), delivered('year')),
    ...Object.entries(indicatorTabs[tab]!.ratios)
      .filter(([field]) => field !== 'cashRatio' || market !== 'NEEQ')
      .map(([field, name]) => ({
        name,
        cells: ['Quarter', 'Year'].map((period) => ({ text: delivered(field + period) })),
      })),
  ]
}
