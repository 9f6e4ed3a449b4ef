/*
 * Turns a completed point into the labelled and coloured lines of the board. The container's name
 * picks an entry of `kinds`, which takes the list of the market type and filters it; each name
 * left is then built by its entry in `builders`. `infoRows` adds the rows of the auction and the
 * turnover at the end. `infoLabels` takes the same path with a point that has no values and keeps
 * the labels, so every builder has to cope with missing values.
 */
import { ChartStyleResource as style } from '@/chart_engine/style/resource'
import { ChartTextResource } from '@/chart_engine/style/texts'
import { ChartWeekdayKeys } from '@/chart_engine/constants/languages'
import { GetfloatPrecision } from '@/chart_engine/format/precision'
import { FormatDateString, FormatTimeString, weekdayOf } from '@/chart_engine/format/times'
import { FormatValueString } from '@/chart_engine/format/values'
import { changeChineseUnit, formatValueByPlaces, toFixed } from '@/dictionaries/format/numbers'
import { IsIndex } from '@/dictionaries/market/keyTests'
import { isGiven, percentOf } from '@/dictionaries/market/values'
import type { MarketType } from './marketType'
import { barRowsOf, pointRowsOf } from './rowLists'
import type { BoardChart, KlineInfoData } from './types'

/** A line of the board. Without a colour the value is plain text. */
export interface InfoRow {
  label: string
  value: string
  color?: string
}

/**
 * All that a builder may look at. Builders keep no state of their own, so the same one serves any
 * chart.
 */
interface Subject {
  point: KlineInfoData
  chart: BoardChart
  type: MarketType
  /** The decimals of prices. */
  decimals: number
}

type Build = (subject: Subject) => InfoRow

const MISSING = '--'
/**
 * Looked up at each build, because the language belongs to the chart.
 */
const text = (key: string, { chart }: Subject) =>
  ChartTextResource.GetText(`DivTooltip-${key}`, chart.LanguageID)

function colorOf(value: number | null | undefined, base: number | null | undefined): string {
  // A missing value or base makes the difference NaN, which fails both comparisons and ends in the
  // colour of no change.
  const difference = (value ?? NaN) - (base ?? NaN)
  if (difference > 0) return style.UpBarColor
  return difference < 0 ? style.DownBarColor : style.UnchagneTextColor
}

/** A price with so many decimals, and no more digits than a narrow box has room for. */
const priceText = (price: number | string | null | undefined, decimals: number) =>
  isGiven(price) ? String(formatValueByPlaces(Number(price).toFixed(decimals))) : MISSING

/** Prices are coloured against the previous close. */
const price =
  (label: string, read: (point: KlineInfoData) => number | null | undefined): Build =>
  (subject) => {
    // Read once for both text and colour. The text is rounded and the colour is not, so a tiny
    // move can be coloured while the prices look equal.
    const value = read(subject.point)
    return {
      label: text(label, subject),
      value: priceText(value, subject.decimals),
      color: colorOf(value, subject.point.YClose),
    }
  }

/**
 * Volumes and amounts have no colour. Large numbers are shortened with a unit: 12000 reads 1.20万,
 * even with 0 decimals asked for.
 */
const quantity =
  (label: string, read: (point: KlineInfoData) => number | null | undefined, decimals = 0): Build =>
  (subject) => ({
    label: text(label, subject),
    value: FormatValueString(read(subject.point), decimals, subject.chart.LanguageID),
  })

/**
 * Any other measure of an interbank bond, a missing one included, counts as yields.
 */
const NET_PRICES = 2
/**
 * A line of closes has no open, high or low to tell.
 */
const isCloseLine = ({ chart }: Subject) => chart.KLineDrawType === 1
const showsYields = ({ type, chart }: Subject) =>
  type === 'InterBankBond' && chart.bondHistoryBusinessType !== NET_PRICES

/** An interbank bond's labels tell net prices from yields. */
const bondLabel = (name: string, subject: Subject) =>
  `InterBankBond${name}${showsYields(subject) ? 'Rate' : ''}`

/**
 * The name serves as field and label key alike. For an interbank bond the key depends on the
 * measure, so the builder is made anew for each subject: `Open` becomes `InterBankBondOpenRate`
 * for yields and `InterBankBondOpen` for net prices.
 */
const barPrice =
  (name: 'Open' | 'High' | 'Low'): Build =>
  (subject) =>
    price(
      subject.type === 'InterBankBond' ? bondLabel(name, subject) : name,
      (point) => point[name],
    )(subject)

/**
 * The date itself is the label here, and the weekday or the time its value.
 */
const dateTitle: Build = ({ point, chart }) => {
  const MINUTES = 3
  // Periods 0 to 3 run from days to years; from 4 on they are minutes, where the time says more
  // than the weekday.
  const hasTime = chart.Period > MINUTES
  const weekday = ChartWeekdayKeys[weekdayOf(point.Date ?? 0)] ?? ''
  return {
    label: FormatDateString(point.Date),
    value: hasTime
      ? FormatTimeString(point.Time)
      : ChartTextResource.GetText(weekday, chart.LanguageID),
  }
}

const closeLabels: Readonly<Partial<Record<MarketType, string>>> = {
  Foreign: 'ForeignClose',
  Bond: 'ForeignClose',
  GlobalForeign: 'ForeignClose',
  Fund: 'FundClose',
  FundProfit: 'FundProfitClose',
  InterbankRate: 'InterestRate',
}

const Close: Build = (subject) => {
  // When closes are all that is drawn, a bond's label speaks of the price or yield itself and not
  // of a close.
  const label =
    subject.type === 'InterBankBond'
      ? bondLabel(isCloseLine(subject) ? 'DefaultClose' : 'Close', subject)
      : (closeLabels[subject.type] ?? 'Close')
  const row = price(label, ({ Close }) => Close)(subject)
  // The placeholder for a missing value must not get a per cent sign.
  const isYield = subject.type === 'FundProfit' && row.value !== MISSING
  return isYield ? { ...row, value: `${row.value}%` } : row
}

const changeLabels: Readonly<Partial<Record<MarketType, string>>> = {
  FundProfit: 'FundAnnualized',
  FundTrend: 'FundPxChange',
}

/**
 * The change arrives as text that `changesOf` has rounded with the point's own precision, so the
 * same precision and the same default of 2 are used here, not the decimals of the subject. The
 * colour comes from the two prices.
 */
const PxChange: Build = (subject) => ({
  label: text(changeLabels[subject.type] ?? 'PxChange', subject),
  value: priceText(subject.point.Px_change, subject.point.Px_precision ?? 2),
  color: colorOf(subject.point.Close, subject.point.YClose),
})

/** A yield moves in basis points. */
const yieldChange: Build = (subject) => {
  // A change of 0.50 is 50 basis points. Rounding removes the noise of the multiplication, such as
  // 7.000000000000001 for 0.07, and `Number` drops the trailing zeros.
  const { Px_change: change, Px_precision: decimals = 2 } = subject.point
  return {
    ...PxChange(subject),
    label: text('InterBankBondPxChange', subject),
    value: isGiven(change) ? String(Number((100 * Number(change)).toFixed(decimals))) : MISSING,
  }
}

const Increase: Build = (subject) => {
  // The colour follows the rounded text. From 225.01 to 225 this row says 0.00% without a colour
  // of falling, while the change in price beside it says -0.01 and has one.
  const { Increase: value } = subject.point
  return {
    label: text(subject.type === 'FundTrend' ? 'FundIncrease' : 'Increase', subject),
    value: value === undefined ? MISSING : `${value}%`,
    color: colorOf(Number(value), 0),
  }
}

/**
 * A point of a day keeps its price in `Close`. The label of a fund goes before that of ticks, and
 * a repo has the plain one in either case.
 */
const trendPrice: Build = (subject) => {
  const { IsFundTrend, IsTick } = subject.chart
  const label = IsFundTrend ? 'FundPrice' : IsTick ? 'TickPrice' : 'Price'
  return price(subject.type === 'InterbankRepo' ? 'Price' : label, ({ Close }) => Close)(subject)
}

const AvPrice: Build = (subject) => {
  const { Symbol, SymbolTypeCode = '' } = subject.chart
  const label = IsIndex(Symbol, SymbolTypeCode) ? 'IndexAvPrice' : 'AvPrice'
  return price(label, (point) => point.AvPrice)(subject)
}

const volumeLabels: Readonly<Partial<Record<MarketType, string>>> = {
  InterBankBond: 'InterBankBondVol',
  InterbankRepo: 'InterbankRepoVol',
}

/**
 * The keys are the names used in `rowLists.ts`. Builders that depend on the type of the security
 * are made inside a function; the others are made once.
 */
const builders: Readonly<Partial<Record<string, Build>>> = {
  dateTitle,
  Open: barPrice('Open'),
  High: barPrice('High'),
  Low: barPrice('Low'),
  Close,
  // A settlement price of 0 means that there is none yet, and shows as missing.
  Settlement: (subject) => ({
    label: text('Settlement', subject),
    value: priceText(subject.point.Settlement || undefined, subject.decimals),
  }),
  Vol: (subject) => quantity(volumeLabels[subject.type] ?? 'Vol', ({ Vol }) => Vol)(subject),
  Amount: quantity('Amount', ({ Amount }) => Amount, 2),
  Position: (subject) => ({
    label: text('Position', subject),
    value: String(changeChineseUnit(subject.point.Position ?? MISSING)),
  }),
  // Yields and prices share one name in the lists, so the choice between basis points and price
  // falls here.
  PxChange: (subject) => (showsYields(subject) ? yieldChange : PxChange)(subject),
  Increase,
  // `completePoint` sets this value for interbank rates and repos alone; elsewhere the placeholder
  // stands.
  ChangeBP: (subject) => ({
    label: text('ChangeBP', subject),
    value: String(subject.point.ChangeBP ?? MISSING),
    color: colorOf(subject.point.Close, subject.point.YClose),
  }),
  trendDate: (subject) => ({
    label: text('Date', subject),
    value: FormatDateString(subject.point.Date, 'MM-DD').replace('-', '/'),
  }),
  // Ticks can share a minute, so they show seconds.
  trendTime: (subject) => ({
    label: text('Time', subject),
    value: FormatTimeString(subject.point.Time, subject.chart.IsTick ? 'HH:MM:SS' : 'HH:MM'),
  }),
  trendPrice,
  AvPrice,
  trendVol: quantity('Vol', ({ Vol }) => Vol),
  trendAmount: quantity('Amount', ({ Amount }) => Amount, 2),
  // A price before the opening counts only if some volume would be matched at it.
  MatchPrice: (subject) => ({
    label: text('MatchPrice', subject),
    value: priceText(
      subject.point.Before?.Vol ? subject.point.Before.Close : undefined,
      subject.decimals,
    ),
  }),
  dealPrice: price('DealPrice', ({ dealPrice }) => dealPrice),
  buyPrice: price('BuyPrice', ({ BuyPrice, buyPrice }) => BuyPrice ?? buyPrice),
  sellPrice: price('SellPrice', ({ SellPrice, sellPrice }) => SellPrice ?? sellPrice),
  middlePrice: price('MiddlePrice', ({ MiddlePrice, middlePrice }) => MiddlePrice ?? middlePrice),
}

/** Trading at the closing price has no average. */
function isAfterHours({ point: { Time = 0 }, chart }: Subject) {
  // Ticks write their time with seconds, so 150530 becomes 1505. At 1500 itself the average is
  // still shown.
  const minute = chart.IsTick ? Math.floor(Time / 100) : Time
  return chart.TradeStatus === 'POSMT' && minute > 1500
}

/** Whether a listed row is shown for a point; rows without an entry always are. */
const conditions: Readonly<Partial<Record<string, (subject: Subject) => boolean>>> = {
  // The average is hidden by an explicit false; a point that says nothing about it keeps the row.
  AvPrice: (subject) => subject.point.hasAvgPriceLine !== false && !isAfterHours(subject),
  MatchPrice: ({ point }) => point.isBeforeData === true,
  // The volume goes when the third paint of the chart draws amounts, except for the interbank bond
  // index. A chart without that paint keeps it.
  trendVol: ({ chart, type }) => type === 'InterbankBondIndex' || volumeKindOf(chart) !== 'Amt',
}

const hasCandles = (subject: Subject) => !isCloseLine(subject)
const bondConditions: typeof conditions = {
  Open: hasCandles,
  High: hasCandles,
  Low: hasCandles,
  // Of the kinds on a bond chart, 'DBond' alone tells its change in per cent, and not on a line of
  // closes.
  Increase: (subject) => subject.type === 'DBond' && hasCandles(subject),
}

/** What the volume window of a day draws. */
const volumeKindOf = ({ ChartPaint }: BoardChart) =>
  (ChartPaint[2] as { drawType?: string } | undefined)?.drawType

/**
 * Filters the four rows that belong to switchable lines; date, time and changes pass untouched. If
 * the chart names no lines, all four go.
 */
const byLine = (lines: (chart: BoardChart) => readonly string[] | undefined) => {
  const isLine = new Set(['dealPrice', 'buyPrice', 'sellPrice', 'middlePrice'])
  return (rows: string[], { chart }: Subject) =>
    rows.filter((row) => !isLine.has(row) || lines(chart)?.includes(row))
}

/** The rows of a kind of chart, by the name of its container. */
const kinds: Readonly<Partial<Record<string, (subject: Subject) => string[]>>> = {
  KLineChartContainer: ({ type }) => barRowsOf(type),
  InterbankRateChartContainer: ({ type }) => barRowsOf(type),
  BondHistoryChartContainer: (subject) =>
    barRowsOf(subject.type).filter((row) => bondConditions[row]?.(subject) ?? true),
  // Names without a condition are kept, here and for bonds above.
  MinuteChartContainer: (subject) =>
    pointRowsOf(subject.type).filter((row) => conditions[row]?.(subject) ?? true),
  GlobalForeignTickChartContainer: (subject) =>
    byLine(({ GlobalForeignTickDataOptions }) => GlobalForeignTickDataOptions)(
      pointRowsOf(subject.type),
      subject,
    ),
  // These options are objects with a switch, unlike the plain names of the chart above, so they
  // are reduced to the ids of the lines that are on.
  ForeignTickChartContainer: (subject) =>
    byLine(({ MultiTickDataOptions }) =>
      MultiTickDataOptions?.filter(({ isShow }) => isShow).map(({ id }) => id),
    )(pointRowsOf(subject.type), subject),
}

/** What would be matched in the auction, against the previous close. */
const auctionRows: readonly Build[] = [
  (subject) => {
    const { Before, YClose } = subject.point
    // An auction price of 10.5 after a close of 10 gives 5.00%. Without either of them NaN leads
    // to the placeholder and to the colour of no change.
    const change = Before && YClose ? percentOf(Before.Close - YClose, YClose) : NaN
    return {
      label: text('AuctionIncrease', subject),
      value: Number.isNaN(change) ? MISSING : `${toFixed(change, 2)}%`,
      color: colorOf(change, 0),
    }
  },
  quantity('AuctionVol', ({ Before }) => Before?.Vol || undefined),
  quantity('NoMatchVol', ({ Before }) => Before?.NoMatch || undefined),
]

/**
 * The ratio comes in hundredths of a per cent: 321 reads 3.21%. The fallback to 0 serves
 * `infoLabels`, whose point has no ratio and which drops the value.
 */
const turnover: Build = (subject) => ({
  label: text('Exchange', subject),
  value: `${((subject.point.turnoverRatio ?? 0) / 100).toFixed(2)}%`,
})

/** The rows that the board has for a chart's points, whatever their values. */
export function infoLabels(chart: BoardChart, type: MarketType): { key: string; label: string }[] {
  // The empty point below cannot tell whether there is an average line, so the last point of the
  // chart's data is asked.
  const { hasAvgPriceLine } = chart.SourceData?.Data.at(-1) ?? {}
  // `isBeforeData` stays unset, so the row of the matched price has no label here.
  const point = { chartType: chart.ClassName, isEmpty: true, hasAvgPriceLine }
  const subject = { point, chart, type, decimals: 0 }
  const keys = kinds[chart.ClassName]?.(subject) ?? []
  const rows = keys.map((key) => ({ key, label: builders[key]!(subject).label }))
  // No point can be asked for its ratio, so the turnover goes with lists of bars, which are known
  // by their date title.
  const hasTurnover = type === 'Shares' && keys.includes('dateTitle')
  return hasTurnover ? [...rows, { key: 'Exchange', label: turnover(subject).label }] : rows
}

/** Everything that the board says of a point. */
export function infoRows(point: KlineInfoData, chart: BoardChart, type: MarketType): InfoRow[] {
  // Here the decimals matter and come from the chart and its symbol; for labels alone 0 is enough.
  const subject = { point, chart, type, decimals: GetfloatPrecision(chart, chart.Symbol) }
  const names = kinds[point.chartType]?.(subject) ?? []
  const hasTurnover = type === 'Shares' && isGiven(point.turnoverRatio)
  // The order is that on the screen. A name without a builder is skipped, and the turnover appears
  // for shares whose point has a ratio.
  return [
    ...names.flatMap((name) => builders[name] ?? []),
    ...(point.isBeforeData ? auctionRows : []),
    ...(hasTurnover ? [turnover] : []),
  ].map((build) => build(subject))
}
