import type { SeriesLine, SeriesView } from '@/components/quotes/charts/series/types'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import type { StockCodeKey } from '@/contract/security'
import { words } from '@/dictionaries/words'
import {
  bestColumns,
  BID,
  curveColumns,
  dealColumns,
  LATEST,
  MEAN,
  OFFER,
  standardColumns,
  WEIGHTED,
  withEnding,
  type TenorRow,
} from './columns'

export interface SwapCurve {
  name: string
  /** The block of the curve's tenors. */
  block: string
  /** A block whose rows follow those on the board. */
  spreads?: string
}

/** All in which the six kinds of the screen differ. */
export interface SwapKind {
  name: string
  /** The text behind a question mark on the tab. */
  hint?: string
  termField: 'business_term' | 'contract_type'
  curves: SwapCurve[]
  columns: LiveColumn<TenorRow>[]
  /** What a row is charted as, if not as itself. */
  securityOf?: (row: TenorRow) => StockCodeKey
  /** The chart of the whole curve, if there is one. */
  acrossTenors?: { series: SeriesLine[]; storageKey: string }
  /** The charts of one tenor. */
  views: SeriesView[]
  lines: SeriesLine[]
  /** What the boxes of the history call the lines. */
  boxes?: SeriesLine[]
  storageKey?: string
  /** One rate alone: its history has no strip of tabs, and tells its change. */
  isSingleRate?: boolean
}

const withSpreads = ['IRS7R.Q', 'IRS3S.Q']

/** Each curve as "name=code". */
const curvesOf = (ending: string, text: string) =>
  words(text).map((entry): SwapCurve => {
    const [name = '', code = name] = entry.split('=')
    const hasSpreads = withSpreads.includes(`${code}.${ending}`)
    const spreads = hasSpreads ? `${code}SPD.${ending}.XBMM` : undefined
    return { name, block: `${code}.${ending}.XBMM`, spreads }
  })

const MONEY_RATES = 'FR007=IRS7R FDR007=IRSD7R FDR001=IRSD1R Shibor_O/N=IRSOS Shibor_3M=IRS3S'
const RELEASED = `${MONEY_RATES} LPR_1Y=IRS1YLPR LPR_5Y=IRS5YLPR`
const DELAYED = '此数据为延迟15分钟的1分钟快照数据'

const DEALS = [LATEST, WEIGHTED]
const SIDES = [BID, OFFER, MEAN]

/** An id names the position of a line, not its price. */
const LINE_IDS = ['close_px', 'buy_price', 'mean_price']

const linesOf = (names: string, groups: number[] = []): SeriesLine[] =>
  words(names).map((name, index) => ({ id: LINE_IDS[index]!, name, businessType: groups[index] }))

const acrossTenors = (storageKey: string, names: string, groups: number[]) => ({
  storageKey,
  series: linesOf(names, groups).map((line, index) => ({
    ...line,
    id: String(index + 1),
    color: `--rate-swap-chart-color${index + 1}`,
  })),
})

const curveKind = { termField: 'business_term', columns: curveColumns } as const
const curveLines = linesOf('报买价 报卖价 均值', SIDES)

export const kinds: SwapKind[] = [
  {
    name: '利率互换成交行情',
    termField: 'business_term',
    curves: curvesOf('T', `${MONEY_RATES} 一年定存利率=IRS1YD LPR_1Y=IRS1LPR LPR_5Y=IRS5LPR`),
    columns: dealColumns,
    acrossTenors: acrossTenors('rateSwapDeal', '最新固定利率 加权平均固定利率', DEALS),
    views: ['tick', 'kline'],
    lines: linesOf('最新利率 加权平均利率', DEALS),
    storageKey: 'rate.swap.deal.chart.checked',
  },
  {
    name: '利率互换最优报价',
    hint: DELAYED,
    termField: 'contract_type',
    curves: curvesOf(
      'Q',
      `FR007=IRS7R Shibor_3M=IRS3S FDR007=IRSD7R FDR001=IRSD1R GB10=IRS10GB CDB10=IRS10CDB
      D10/G10=IRS10DG AAA/D3=IRS3MD S3M/R07=IRS3S7R 一年定存利率=IRSIYD LPR1Y季付=IRS1YLPR
      LPR5Y季付=IRS5YLPR Shibor_O/N=IRSOS`,
    ),
    columns: bestColumns,
    acrossTenors: acrossTenors('rateSwapBest', '报买价 报卖价', SIDES),
    views: ['tick', 'kline'],
    lines: linesOf('报买价 报卖价', SIDES),
    storageKey: 'rate.swap.best.chart.checked',
  },
  {
    name: '标准利率互换',
    hint: DELAYED,
    termField: 'contract_type',
    curves: curvesOf('T', 'SS011M SS1W3M SR073M SS3M'),
    columns: standardColumns,
    securityOf: (row) => withEnding(row, '.S'),
    views: ['kline'],
    lines: linesOf('结算利率'),
    isSingleRate: true,
  },
  {
    ...curveKind,
    name: '利率互换行情曲线',
    curves: curvesOf('RC', 'FR007=IRS7R Shibor_3M=IRS3S'),
    acrossTenors: acrossTenors('rateSwapQuotation', '报买 报卖 均值', SIDES),
    views: ['tick', 'kline'],
    lines: linesOf('报买 报卖 均值', SIDES),
    boxes: curveLines,
    storageKey: 'rate.swap.quotation.chart.checked',
  },
  {
    ...curveKind,
    name: '利率互换定盘曲线',
    curves: curvesOf('FC', RELEASED),
    acrossTenors: acrossTenors('rateSwapFixingPlate', '报买 报卖 均值', SIDES),
    views: ['kline'],
    lines: curveLines,
    storageKey: 'rate.swap.fixingPlate.chart.checked',
  },
  {
    ...curveKind,
    name: '利率互换收盘曲线',
    curves: curvesOf('C', RELEASED),
    acrossTenors: acrossTenors('rateSwapClosing', '报买 报卖 均值', SIDES),
    views: ['kline'],
    lines: curveLines,
    storageKey: 'rate.swap.closing.chart.checked',
  },
]
