/*
 * Describes the screens of over-the-counter options as data with a few small functions, the shared
 * parts first. On each screen columnOf turns a strike or swap tenor into a matrix column; the
 * paired cells take their figures from a quote with groupValue and turn them into text with
 * written. Saved choices are found by the storage keys and member names, so renaming one loses
 * what users have chosen.
 */
import { curveTab } from '@/components/quotes/charts/panel/integratedChart'
import type { MatrixColumn } from '@/components/quotes/live_table/matrix'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import type { Choice } from '@/dictionaries/choices'
import { Feature } from '@/dictionaries/features'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { FxSide, optionMarkets } from '@/dictionaries/options/markets'
import { ATM, atmRateOf, deltaCaption } from '@/dictionaries/options/strikes'
import type { OptionScreenDescription } from './description'

type Screen = OptionScreenDescription

/**
 * For screens whose column names hold a line break; those with names of one line set no
 * headerHeight.
 */
const TWO_LINES = 52
/**
 * useOptionTable puts business_term into every security, and this column reads it there. The const
 * assertion keeps align as the literal 'left' rather than a plain string.
 */
const termColumn = { id: 'business_term', name: '期限', width: 56, align: 'left' } as const
const deltaOf = ({ value }: Choice) => deltaCaption(value)

/**
 * Only a missing value becomes NO_TEXT: 0 is a figure and is written as 0.00. Undefined decimals,
 * as from a quote without tick_size, fall back to 2, so 6.5 becomes 6.50.
 */
const written = (value: number | undefined, decimals = 2) => value?.toFixed(decimals) ?? NO_TEXT

/** Two figures in a cell, each of which may be missing alone. */
const pairColumn = (name: string, write: (quote?: SnapshotRecord) => string): MatrixColumn => ({
  name,
  width: 122,
  value: ({ quote }) => write(quote),
})

const rateAndVolatility = (name: string) => `${name}\n执行利率 / 波动率`

/**
 * Takes the separator first and returns a columnOf. The rate has four decimals and the volatility
 * two: with ' / ' between them, 2.5 and 30 are shown as 2.5000 / 30.00.
 */
const interbankColumn =
  (between: string) =>
  ({ name }: Choice) =>
    pairColumn(rateAndVolatility(name), (quote) =>
      [
        written(groupValue(quote, undefined), 4),
        written(groupValue(quote, undefined, 'volatility')),
      ].join(between),
    )

/**
 * Spread first into the interbank screens, so that a property they set themselves wins over the
 * one here.
 */
const interbank = {
  varietyLabel: '基准利率',
  isInterbank: true,
  startsOver: true,
  headerHeight: TWO_LINES,
}

/**
 * Both the business types of the panes and their tick and K-line options are taken from this list,
 * so a side added here reaches all of them.
 */
const sides = [
  { name: '买价', id: 'buy_price', businessType: FxSide.Bid },
  { name: '卖价', id: 'sell_price', businessType: FxSide.Ask },
  { name: '中间价', id: 'middle_price', businessType: FxSide.Middle },
]
const withSides = {
  businessType: sides.map(({ businessType }) => businessType),
  showDataOptions: true,
  showDataOptionsCheckBox: true,
}
/**
 * Has to be spread before a column's own settings: the first column that uses it widens 84 to 96
 * in this way.
 */
const ofMiddle = { group: FxSide.Middle, decimals: 2, width: 84 }

export const currencyOptions: Screen = {
  market: optionMarkets.XBFXOPV,
  title: '外汇期权波动率',
  logName: '外汇期权',
  usualVariety: 'USDCNY',
  startsOver: true,
  storage: { key: 'criterion' },
  tellsOfRights: true,
  // tick_size serves as a number of decimals here, not as a price step. With a tick_size of 3, a
  // bid of 5.1 is written as 5.100, and a missing ask leaves NO_TEXT after the slash.
  columnOf: (strike) =>
    pairColumn(`${deltaOf(strike)}\n买价 / 卖价`, (quote) =>
      [FxSide.Bid, FxSide.Ask]
        .map((side) => written(groupValue(quote, side), quote?.tick_size))
        .join('/'),
    ),
  captionOf: deltaOf,
  headerHeight: TWO_LINES,
  sideTable: {
    title: '外汇期权波动率行情列表',
    columns: [
      termColumn,
      { id: 'last_px', name: '波动率中间价', ...ofMiddle, width: 96 },
      { id: 'px_change', name: '波动率涨跌', ...ofMiddle, base: 0 },
      { id: 'high_px', name: '波动率最高', ...ofMiddle },
      { id: 'low_px', name: '波动率最低', ...ofMiddle },
      { id: 'excution_px', name: '行权价', decimals: 2, width: 68 },
      { id: 'data_timestamp', name: '时间', group: FxSide.Middle, width: 56 },
      { id: 'market_date', name: '日期', width: 92 },
    ],
  },
  tableHeight: 40,
  featureType: Feature.CurrencyOptions,
  isLeftTitleBare: true,
  leftPane: {
    ...withSides,
    tabs: [curveTab, { name: 'Tick图', type: 'multitick' }],
    multiTermStorageKey: 'foreignCurrencyOptionMultiTermLeft',
    multiTickStorageKey: 'foreignCurrencyOptionMultiTick',
    multiTickDataOptions: sides,
  },
  rightPane: {
    ...withSides,
    tabs: [
      { name: '波动率曲线', type: 'multiterm' },
      { name: '走势图', type: 'multikline' },
    ],
    multiTermStorageKey: 'foreignCurrencyOptionMultiTermRight',
    multiKlineStorageKey: 'foreignCurrencyOptionMultiKline',
    multiKlineDataOptions: sides,
  },
}

export const commodityOptions: Screen = {
  market: optionMarkets.XBCMOPV,
  title: '商品期权波动率',
  logName: '商品期权',
  usualVariety: 'Aluminium.LME',
  storage: { key: 'GoodsOptionRateSelect' },
  tellsOfRights: true,
  // Only a name is given, with neither a group nor a function for the text, so what a cell shows
  // is left to the matrix.
  columnOf: (strike) => ({ name: deltaOf(strike) }),
  captionOf: deltaOf,
  sideTable: {
    title: '商品期权波动率行情列表',
    columns: [
      termColumn,
      { id: 'spot_px', name: '即期价格' },
      { id: 'forward_px', name: '远期价格' },
      { id: 'excution_px', name: '执行价格' },
      { id: 'money_type', name: '计价单位' },
      { id: 'expire_date', name: '期限日期', format: 'date', width: 92 },
    ],
  },
  tableHeight: 45,
  featureType: Feature.GoodsOptions,
}

export const swaptions: Screen = {
  market: optionMarkets.XBSWOPV,
  title: '利率互换期权执行利率和波动率',
  logName: '利率互换',
  varietyLabel: '基准利率',
  usualVariety: 'USD_LIBOR_OPT',
  hasModels: true,
  storage: {
    key: 'interestRateSwapSelectValue',
    members: { variety: 'baseRate', skew: 'strikeValue', model: 'volatility' },
    isSkewText: true,
  },
  tellsOfRights: true,
  // The rate is read without a group and the volatility from the group of the chosen model, so
  // another model changes only the second figure.
  columnOf: ({ name }, model) =>
    pairColumn(rateAndVolatility(name), (quote) =>
      [groupValue(quote, undefined, 'excution_px'), groupValue(quote, model)]
        .map((value) => written(value, quote?.tick_size))
        .join(' / '),
    ),
  headerHeight: TWO_LINES,
  tableHeight: 56,
  featureType: Feature.Swaptions,
}

const capCaption = ({ name }: Choice) => (name === ATM ? 'ATM波动率' : name)

export const caps: Screen = {
  market: optionMarkets.XBCFOPV,
  title: '利率上下限期权波动率',
  logName: '利率上下限期权综合屏',
  varietyLabel: '基准利率',
  hasModels: true,
  storage: { key: 'boundScreenTable', members: { variety: 'rate', model: 'volatility' } },
  tellsOfRights: true,
  // The chosen model arrives as the group of every strike's column. The ATM column is wider
  // because capCaption gives it a longer name.
  columnOf: (strike, group) => ({
    name: capCaption(strike),
    width: strike.name === ATM ? 88 : 60,
    group,
    hidesZero: true,
  }),
  leadingColumn: {
    name: 'ATM利率',
    value: ({ quote }) => atmRateOf(quote?.volatility_type),
    hidesZero: true,
  },
  captionOf: capCaption,
  tableHeight: 50,
  featureType: Feature.Caps,
}

export const interbankCaps: Screen = {
  ...interbank,
  market: optionMarkets.XBMM,
  title: '利率上下限期权执行率和波动率',
  logName: 'cfes利率互换',
  storage: { key: 'cfsCollarOptionSelect' },
  columnOf: interbankColumn(' / '),
  // Puts the names of the columns on the axis of a row's curve, where rowCurve would otherwise put
  // their values.
  pointOf: ({ name }) => name,
  tableHeight: 21,
  featureType: Feature.InterbankCaps,
  rightPane: { klinePecision: 2 },
}

/**
 * The member called volatility keeps the skew here, while in swaptions and caps it keeps the
 * model. The storage keys differ, so the records do not mix.
 */
export const interbankSwaptions: Screen = {
  ...interbank,
  market: optionMarkets['XBMM.SWN'],
  title: '利率互换期权执行利率和波动率',
  logName: 'cfets利率互换期权波动率',
  storage: { key: 'cftesRateTable', members: { variety: 'rate', skew: 'volatility' } },
  columnOf: interbankColumn('/'),
  tableHeight: 50,
  featureType: Feature.InterbankSwaptions,
  rightPane: { klinePecision: 2 },
}
