/*
 * Defines what a correlation template holds and builds the ready-made ones when the module loads.
 * Their securities are parsed from text tables, and newTemplate adds the defaults.
 */
import type { RangeChoice } from '@/components/common/dates/useTimeRange'
import type { StockCodeKey } from '@/contract/security'

/**
 * Indices from 0 into `rowData` and `colData`.
 */
export interface Cell {
  row: number
  col: number
}

export interface CorrelationTemplateEntry {
  name: string
  rowData: StockCodeKey[]
  colData: StockCodeKey[]
  selectedCell: Cell
  period: number
  periodName: string
  timeRangeData: RangeChoice
}

/**
 * Templates from newTemplate share this object, so a selection has to be replaced, not changed in
 * place.
 */
export const firstCell: Cell = { row: 0, col: 0 }

/**
 * Rows and columns start as the very same array: a change made in place to one would show in the
 * other.
 */
export const newTemplate = (name: string, list: StockCodeKey[] = []): CorrelationTemplateEntry => ({
  name,
  rowData: list,
  colData: list,
  selectedCell: firstCell,
  period: 6,
  periodName: '日线',
  timeRangeData: { timeRangeValue: 0 },
})

/** A line is code, name, type and market. */
const securities = (lines: string) =>
  lines
    .trim()
    .split('\n')
    .map((line) => {
      // The parts are split at single spaces, so a name with a space in it would push type and
      // market out of place.
      const [prod_code = '', prod_name, hq_type_code = '', finance_mic = ''] = line
        .trim()
        .split(' ')
      return { prod_code, prod_name, hq_type_code, finance_mic }
    })

const commodities = securities(`
  AU888 沪金主力 FC.GOLD XSGE
  AG888 沪银主力 FC.SILVER XSGE
  CU888 沪铜主力 FC.METAL XSGE
  ZN888 沪锌主力 FC.METAL XSGE
  RB888 螺纹钢主力 FC.REBAR XSGE
  I9888 铁矿石主力 FC.INRU XDCE
  J9888 焦炭主力 FC.COKE XDCE
  JM888 焦煤主力 FC.COAL XDCE
  SC888 原油主力 FC.OIL XINE
  TA888 PTA主力 FC.PTA XZCE
  FG888 玻璃主力 FC.GLASS XZCE
  A9888 豆一主力 FC.BEAN XDCE
  Y9888 豆油主力 FC.BOIL XDCE
  M9888 豆粕主力 FC.BEAN XDCE
  C9888 玉米主力 FC.CORN XDCE
  SR888 白糖主力 FC.SUGAR XZCE
`)

const indices = securities(`
  000001 上证指数 MRI XSHG
  399001 深证成指 MRI XSHE
  399005 中小板指 MRI XSHE
  399006 创业板指 MRI XSHE
  000300 沪深300 MRI XSHG
  000905 中证500 MRI XSHG
  000852 中证1000 MRI XSHG
`)

export const builtInTemplates = [
  newTemplate('商品相关性', commodities),
  newTemplate('指数相关性', indices),
]
