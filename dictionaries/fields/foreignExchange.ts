/*
 * Builds the column sets of the currency, lending and spread tables as one record keyed by table,
 * next to a list of pair codes that is no column set. The caller first makes the watch cells from
 * its lookup and passes them in; spotHead hands their renderers to the code and name columns of
 * RMBSpot and currencyPair, and the other tables do not depend on the lookup. Frozen columns carry
 * their left offsets as written numbers: a row number of 40 pixels and a code of 90 put the name
 * at 130. Changing a width means changing the offsets that follow it.
 */
import { words } from '../words'
import { renderBidAskPair, type WatchCells } from './cells'
import {
  frozen,
  type GridField,
  type GridFieldSet,
  label,
  px,
  rowNumber,
  sortable,
  value,
} from './grid'
import { swapColumns } from './swapColumns'

/**
 * Spread into a column as extras, so the number is copied into each field and the object itself is
 * not shared. The buy columns of a swap or forward table need it because the id alone does not
 * tell which business group of the snapshot holds the value.
 */
const bids = { type: 2 }
/**
 * Goes with the sell columns in the same way. FCImpliedRate also writes a 3, but for its spot rate
 * and next to groups 4, 5 and 6, so the number means offers only in tables built like the one
 * below. That table does not use this constant, and a change here leaves it as it is.
 */
const offers = { type: 3 }

/**
 * Puts the optional time column between the swap pair and the forward pair. With a time there are
 * six columns, which need at least 50 + 5 × 80 = 450 pixels; CnhCnySwapSpread passes none and gets
 * five columns and 370 pixels. Spreading an empty list leaves no undefined entry among the fields,
 * which a plain `time` in that place would. CNHSwapForward and CNYSwapForward differ only in the
 * id of the time they pass: swap_data_timestamp for the one, data_timestamp for the other.
 */
const swapAndForwardSides = (time?: GridField): GridField[] => [
  label('business_term', '期限', 50),
  value('swap_buy_price', '掉期买价', 80, bids),
  value('swap_sell_price', '掉期卖价', 80, offers),
  ...(time ? [time] : []),
  value('forward_buy_price', '远期买价', 80, bids),
  value('forward_sell_price', '远期卖价', 80, offers),
]

/** Columns 1 to 9 of the spot tables. */
const spotHead = ({ renderWatchCode, renderWatchName }: WatchCells, deal: string): GridField[] => [
  rowNumber,
  frozen(
    40,
    'prod_code',
    '代码',
    { textAlign: 'left', minWidth: px(90) },
    { ...sortable, render: renderWatchCode },
  ),
  frozen(
    130,
    'prod_name',
    '名称',
    { textAlign: 'left', minWidth: px(130), flex: 2 },
    { render: renderWatchName },
  ),
  value('buy_price', '买价'),
  value('sell_price', '卖价'),
  value('last_px', deal, 80, sortable),
  value('px_change_rate', '涨幅%'),
  value('px_change', '涨跌'),
  value('data_timestamp', '成交时间'),
]

/**
 * Spliced into RMBSpot after the median price and into currencyPair straight after the shared
 * head. The three field objects are made once, when the module loads, and both tables hold the
 * same ones, as does the result of every later call. Code that changed a column in place would
 * therefore change it in both tables.
 */
const openHighLow: GridField[] = [
  value('open_px', '开盘', 80, sortable),
  value('high_px', '最高', 80, sortable),
  value('low_px', '最低', 80, sortable),
]

/**
 * Lets a column grow from 100 to 180 pixels and no further. Seven columns use it, so they stop at
 * 1260 pixels together, and the nameless last column, which has no maximum, takes the rest: 740 of
 * a table 2000 pixels wide. Without that column the spare width would be left outside the columns.
 * There is no parameter for extras, so the buy/sell column adds its renderer by spreading the
 * result into a new object. That renderer reads buy_px, sell_px and unit from the cell content and
 * not a value named buy_sell_px.
 */
const spread = (id: string, name: string, textAlign: 'left' | 'right'): GridField => ({
  id,
  name,
  commonStyle: { textAlign, minWidth: px(100), maxWidth: px(180), flex: 1 },
})

/**
 * Sets no minimum width, unlike `value` with its 80 pixels, so the ten fee columns share evenly
 * what the frozen contract type leaves. In a table 1320 pixels wide that is 1320 - 120 = 1200, or
 * 120 for each. An added fee column makes all the others narrower.
 */
const fee = (id: string, name: string): GridField => ({
  id,
  name,
  commonStyle: { textAlign: 'right', flex: 1 },
})

/** The main currency pairs of the international market, in the order of their tab. */
const mainProdCode = words(`
  EURUSD USDJPY GBPUSD USDCHF USDCAD AUDUSD NZDUSD EURCHF EURGBP EURJPY EURSEK EURNOK GBPCHF
  GBPJPY USDCNH USDRUB USDBRL USDMXN USDINR USDSEK USDHKD USDSGD USDNOK USDDKK USDTRY USDZAR
  USDCZK USDPLN AUDCAD AUDCHF AUDJPY AUDNZD CADCHF CADJPY CHFJPY EURAUD EURCAD EURCZK EURDKK
  EURHKD EURHUF USDCLP EURNZD EURPLN EURRUB EURTRY EURZAR GBPAUD GBPCAD GBPNOK GBPNZD GBPPLN
  GBPSEK GBPSGD GBPZAR NZDCHF NZDJPY NZDSGD EURMXN GBPMXN CADMXN CHFMXN MXNJPY NZDMXN
`)

/** The column sets of the foreign exchange tables. */
export const foreignExchangeTables = (cells: WatchCells) =>
  ({
    mainProdCode,
    RMBSpot: {
      title: '人民币即期',
      fields: [
        ...spotHead(cells, '混合成交价'),
        value('median_price', '央行中间价'),
        ...openHighLow,
        value('special_close_px', '16:30收盘价', 90),
        value('business_final_px', '上末笔价'),
        value('business_last_closedate', '上收盘日期', 100),
      ],
    },
    RMBSwap: {
      title: '人民币掉期',
      fields: [
        rowNumber,
        frozen(40, 'business_term', '期限', { textAlign: 'left', minWidth: px(50) }),
        ...swapColumns(
          80,
          {
            swap_open_px: 86,
            swap_high_px: 86,
            swap_low_px: 86,
            swap_data_timestamp: 95,
            forward_data_timestamp: 95,
            start_rest_date: 95,
          },
          true,
        ),
      ],
    },
    currencyPair: {
      title: '外币对即期',
      fields: [
        ...spotHead(cells, '成交价'),
        ...openHighLow,
        value('business_final_px', '上末笔价'),
        value('business_last_closedate', '上收盘日期', 100),
      ],
    },
    RMBExchangeRateIndex: {
      title: '人民币汇率指数',
      fields: [
        rowNumber,
        frozen(40, 'prod_code', '代码', { textAlign: 'left', minWidth: px(90) }, sortable),
        frozen(130, 'prod_name', '名称', { textAlign: 'left', minWidth: px(160), flex: 2 }),
        value('last_px', '最新', 80, sortable),
        value('px_change_rate', '涨幅%', 80, sortable),
        value('px_change', '涨跌', 80, sortable),
        value('market_date', '日期', 100),
      ],
    },
    ForeignInterExchangeMarket: {
      title: '国际外汇市场',
      fields: [
        rowNumber,
        frozen(40, 'prod_code', '代码', { textAlign: 'left', width: px(90) }, sortable),
        frozen(130, 'prod_name', '名称', { textAlign: 'left', minWidth: px(100), flex: 2 }),
        value('last_px_buy', '买价', 100),
        value('last_px_sell', '卖价', 100),
        value('px_change_rate_buy', '买价涨幅%'),
        value('px_change_buy_market', '买价涨跌'),
        value('data_timestamp', '成交时间'),
        value('open_px_buy', '开盘买价'),
        value('high_px_buy', '最高买价'),
        value('low_px_buy', '最低买价'),
        value('market_date', '交易日期', 100),
      ],
    },
    CNHSwapForward: {
      title: 'CNH掉期',
      fields: swapAndForwardSides(value('swap_data_timestamp', '报价时间')),
    },
    CNYSwapForward: {
      title: 'CNY掉期',
      fields: swapAndForwardSides(value('data_timestamp', '报价时间')),
    },
    USDLendRate: {
      title: '美元拆借加权成交利率',
      fields: [
        label('business_term', '期限', 90),
        value('backRate', '银行间利率%', 160),
        value('domesticBackRate', '境内银银间利率%', 160),
        value('time', '时间'),
        value('market_date', '日期'),
      ],
    },
    CIROR: {
      title: '境内美元同业拆放参考利率(CIROR)',
      fields: [
        label('business_term', '期限', 90),
        value('last_px', '利率%', 160),
        value('time', '时间'),
        value('market_date', '日期'),
      ],
    },
    ForeignCurrencyLending: {
      title: '外币拆借',
      fields: [
        frozen(0, 'time_limit', '期限', { minWidth: px(50) }),
        value('lending_rates', '拆借利率%', 100),
        value('px_change', '涨跌'),
        value('open_px', '开盘'),
        value('high_px', '最高'),
        value('low_px', '最低'),
        value('data_timestamp', '时间'),
        value('market_date', '日期', 100),
      ],
    },
    USDLendIndex: {
      title: '美元拆借资金面情绪指数',
      fields: [
        { id: 'prod_name', name: '名称', commonStyle: { textAlign: 'left', minWidth: px(250) } },
        value('last_px', '最新', 120),
        value('market_date', '日期', 120),
      ],
    },
    // Four values of one name: each comes from a business group of its own.
    FCImpliedRate: {
      title: '外币隐含利率',
      fields: [
        label('business_term', '期限', 50),
        value('last_px', '外币隐含利率%', 80, { type: 5 }),
        value('last_px', '人民币利率%', 80, { type: 4 }),
        value('last_px', '即期汇率', 80, { type: 3 }),
        value('last_px', '掉期点', 80, { type: 6 }),
        value('data_timestamp', '时间'),
        value('market_date', '日期'),
      ],
    },
    CNHSpot: {
      title: 'CNH即期',
      fields: [
        frozen(0, 'prod_code', '代码', { textAlign: 'left', width: px(97) }),
        frozen(97, 'prod_name', '名称', {
          textAlign: 'left',
          minWidth: px(148),
          maxWidth: px(148),
        }),
        value('last_px_buy', '买价', 100),
        value('last_px_sell', '卖价', 100),
        value('data_timestamp', '报价时间'),
        value('px_change_rate_buy', '买价涨幅%'),
        value('px_change_buy_market', '买价涨跌'),
        value('open_px_buy', '开盘买价'),
        value('high_px_buy', '最高买价'),
        value('low_px_buy', '最低买价'),
      ],
    },
    // "first_" values are the latest fee rates, "second_" values the weighted averages.
    BondLend: {
      title: '债券借贷',
      fields: [
        frozen(0, 'contract_type', '交易品种', { textAlign: 'left', width: px(120) }),
        fee('first_last_px', '最新费率'),
        fee('second_last_px', '加权平均费率'),
        fee('first_open_px', '开盘费率'),
        fee('first_high_px', '最高费率'),
        fee('first_low_px', '最低费率'),
        fee('first_data_timestamp', '时间'),
        fee('first_market_date', '日期'),
        fee('first_business_final_px', '前收盘费率'),
        fee('second_business_final_px', '前加权平均费率'),
        fee('first_business_last_closedate', '上交易日期'),
      ],
    },
    CnhCnyDifferencePrice: {
      title: 'cnhcny价差',
      fields: [
        spread('prod_code', '代码', 'left'),
        spread('prod_name', '名称', 'left'),
        { ...spread('buy_sell_px', '买价/卖价', 'right'), render: renderBidAskPair },
        spread('px_change_buy', '买价涨跌', 'right'),
        spread('px_change_rate_buy', '买价涨幅', 'right'),
        spread('high_buy_px', '最高买价', 'right'),
        spread('low_buy_px', '最低买价', 'right'),
        { id: '', name: '', commonStyle: { textAlign: 'right', flex: 1 } },
      ],
    },
    CnhCnySpread: {
      title: 'cnhcny即期价差',
      fields: [
        {
          id: 'index',
          name: '',
          commonStyle: { display: 'none', textAlign: 'center', minWidth: px(40) },
        },
        { id: 'prod_code', name: '代码', commonStyle: { textAlign: 'left', width: px(178) } },
        {
          id: 'prod_name',
          name: '名称',
          commonStyle: { textAlign: 'left', minWidth: px(208), flex: 2 },
        },
        value('last_px_buy', '买价(pips)'),
        value('last_px_sell', '卖价(pips)'),
      ],
    },
    CnhCnySwapSpread: { title: 'cnhcny掉期远期价差', fields: swapAndForwardSides() },
  }) satisfies Record<string, GridFieldSet | readonly string[]>
