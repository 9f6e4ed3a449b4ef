/*
 * Lists, for each kind of security, the caption and value pairs of its snapshot panel. A set is
 * written as short "id=caption" text, which `fields` turns into objects and completes with the
 * extras given for an id; heads shared by many sets are spliced in front. quotePanelFields works
 * out a category number and takes the first set that lists it, and a number in no list gives an
 * empty panel. The set for 0 is matched like the others and is no fallback. The heads are built
 * while the module loads, so they must stand below `fields` and above the list of sets.
 */
import { captioned } from '../words'

/** A caption and value pair of a snapshot panel. */
export interface QuotePanelField {
  /**
   * Not unique within a set. The interbank bond set has last_px twice, from group 1 as the latest
   * value and from group 2 as the net price, so a key for a field needs its type as well. In
   * `fields` the extras are looked up by id alone, so they reach every entry of that id in the
   * same text.
   */
  id: string
  /**
   * The caption depends on the set and not on the id: last_px is 最新 for a stock and 现价 for a
   * future. Entries in the text are parted by white space, so a caption that contains spaces has
   * to come from the extras, which are spread last and win. The set for 0 does this for amplitude.
   */
  name: string
  /** The value comes from the fundamentals, asked for once. */
  funcid?: 'subscribe_basic_panel'
  /** Takes a whole line; every other field takes half of one. */
  singleLine?: true
  /** The field that stands in for the previous close in the value's colour; empty for none. */
  compareFields?: string
  /** The business group of an interbank bond's record that holds the value. */
  type?: '1' | '2' | '3'
  /**
   * Set on two fields only, last_px and px_change of group 1 in the interbank bond set. The
   * last_px of group 2 in the same set goes without it, so the flag belongs to the pair of id and
   * type.
   */
  hasColor?: true
}

/**
 * One set can serve several categories, such as 6000 and four more index categories. Kinds that
 * differ in a single field still have sets of their own, as the spot sets 7060 and 7070 show.
 */
export interface QuotePanelFieldSet {
  /**
   * Only `value` decides the match; `desc` plays no part in it. A number added to a second list
   * would have no effect there, because the search stops at the first. 5001 is put in by
   * quotePanelFields itself for an exchange bond whose marker says convertible, so dropping it
   * from its list would leave those bonds with an empty panel.
   */
  category: { desc: string; value: readonly number[] }
  /**
   * The order counts, since a field takes half a line unless it is marked singleLine. An odd
   * number of halves in front of a whole line leaves one half without a partner.
   */
  fields: readonly QuotePanelField[]
}

/** Fields written as "id=caption"; `changes` adds what else they carry. */
export const fields = (
  text: string,
  changes: Readonly<Record<string, Partial<QuotePanelField>>> = {},
): QuotePanelField[] =>
  captioned(text).map(({ id, caption = '' }) => ({ id, name: caption, ...changes[id] }))

/**
 * Given per set and not per id, because the same id can have another source elsewhere: dyn_pb_rate
 * comes from the fundamentals for an index but carries no funcid for a stock. `as const` keeps the
 * literal type, without which the object would not fit `funcid`.
 */
const basicPanel = { funcid: 'subscribe_basic_panel' } as const
/**
 * Marks the contract terms that close the panels of futures and options, such as contract_unit and
 * exercise_price. A futures panel has 18 half-line fields in front of its two whole lines, which
 * makes 9 + 2 = 11 lines. Adding one half-line field would break the even count.
 */
const basicPanelLine = { ...basicPanel, singleLine: true } as const
/**
 * Makes the extras for the international currency set, where each side is coloured against its own
 * close: last_px_buy against business_final_px_buy and last_px_sell against
 * business_final_px_sell. The set has no single previous close that would suit both sides, so a
 * price added to it needs an entry of its own.
 */
const against = (compareFields: string) => ({ compareFields })

/**
 * Prices and changes alternate so that half lines pair up as latest and open, change and high,
 * rate and low. A field inserted in the middle would shift each pair after it. The set for 7050
 * uses this very array, and the others splice in the same field objects, so none of them may be
 * changed in place.
 */
const spotHead = fields(`
  last_px=最新 open_px=开盘 px_change=涨跌 high_px=最高 px_change_rate=涨幅 low_px=最低
`)
/**
 * Has the six ids of the spot head in the same order and differs only in the captions of last_px
 * and open_px. Options and the commodity indices 6050 and 6060 use it too, while the bond futures
 * 2020 and 2070 write their own four fields.
 */
const futuresHead = fields(`
  last_px=现价 open_px=今开 px_change=涨跌 high_px=最高 px_change_rate=涨幅 low_px=最低
`)
/**
 * Follows the spot head for stocks, funds and the national equities exchange. A field added here
 * lengthens all those panels and also the count of 20 that fields.test.ts expects for that
 * exchange. Sets without a turnover ratio, such as bonds, write their amounts out themselves.
 */
const stockTurnover = fields(`
  business_amount=总量 business_balance=金额 turnover_ratio=换手 vol_ratio=量比
`)

/** The first set that holds a category is its set. */
export const quotePanelSets: readonly QuotePanelFieldSet[] = [
  {
    category: { desc: '股票', value: [1010, 1020] },
    fields: [
      ...spotHead,
      ...stockTurnover,
      ...fields(`
        business_amount_out=外盘 business_amount_in=内盘 up_px=涨停 down_px=跌停
        total_shares=总股本 circulation_amount=流通股 market_value=总市值 circulation_value=流通值
        ttm_pe_rate=TTM市盈 dyn_pb_rate=市净率
      `),
    ],
  },
  {
    category: { desc: '港股', value: [1030] },
    fields: [
      ...spotHead,
      ...stockTurnover,
      ...fields(`
        business_amount_out=外盘 business_amount_in=内盘 total_shares=总股本
        circulation_amount=流通股 market_value=总市值 circulation_value=流通值 ttm_pe_rate=TTM市盈
        dyn_pb_rate=市净率
      `),
    ],
  },
  {
    category: { desc: '美股', value: [1050] },
    fields: [
      ...spotHead,
      ...stockTurnover,
      ...fields(`
        total_shares=总股本 circulation_amount=流通股 market_value=总市值 circulation_value=流通值
        ttm_pe_rate=TTM市盈 eps_ttm=每股收益 w52_high_px=52周最高 w52_low_px=52周最低
      `),
    ],
  },
  {
    category: { desc: '期货', value: [2000, 2080] },
    fields: [
      ...futuresHead,
      ...fields(
        `
          amplitude=振幅 wavg_px=均价 settlement=结算 prev_settlement=昨结 business_amount=总量
          business_balance=金额 amount=持仓 amount_delta=日增仓 up_px=涨停 down_px=跌停
          business_amount_out=外盘 business_amount_in=内盘 contract_unit=合约乘数
          delivery_date=交割日期
        `,
        { contract_unit: basicPanelLine, delivery_date: basicPanelLine },
      ),
    ],
  },
  {
    category: { desc: '期货-中证指数-中金所国债期货', value: [2010] },
    fields: [
      ...futuresHead,
      ...fields('amplitude=振幅 wavg_px=均价 settlement=结算 prev_settlement=昨结'),
    ],
  },
  {
    category: { desc: '期货-中证指数-中信国债期货', value: [2020, 2070] },
    fields: fields('last_px=最新 preclose_px=昨收 px_change_rate=涨幅 px_change=涨跌'),
  },
  {
    category: { desc: '自定义套利合约', value: [2060] },
    fields: [...futuresHead, ...fields('amplitude=振幅 business_amount=总量')],
  },
  {
    category: { desc: 'Brisa商品指数', value: [6050] },
    fields: [
      ...futuresHead,
      ...fields(`
        amplitude=振幅 wavg_px=均价 business_amount=总量 business_balance=金额 amount=持仓
        amount_delta=日增仓
      `),
    ],
  },
  {
    category: { desc: '交易所套利合约', value: [2050] },
    fields: [
      ...futuresHead,
      ...fields(`
        wavg_px=均价 business_amount=总量 settlement=结算 prev_settlement=昨结 up_px=涨停
        down_px=跌停
      `),
    ],
  },
  {
    category: { desc: '股票期权', value: [3010] },
    fields: [
      ...futuresHead,
      ...fields(
        `
          amplitude=振幅 wavg_px=均价 settlement=结算 prev_settlement=昨结 business_amount=总量
          business_balance=金额 amount=持仓 amount_delta=日增仓 up_px=涨停 down_px=跌停
          business_amount_out=外盘 business_amount_in=内盘 exercise_price=行权价格
          end_trade_date=最后交易日
        `,
        { exercise_price: basicPanelLine, end_trade_date: basicPanelLine },
      ),
    ],
  },
  {
    category: { desc: '商品期权', value: [3020] },
    fields: [
      ...futuresHead,
      ...fields(
        `
          amplitude=振幅 wavg_px=均价 settlement=结算 prev_settlement=昨结 business_amount=总量
          business_balance=金额 amount=持仓 amount_delta=日增仓 up_px=涨停 down_px=跌停
          business_amount_out=外盘 business_amount_in=内盘 exercise_price=行权价格
          end_trade_date=最后交易日
        `,
        { exercise_price: basicPanelLine, end_trade_date: basicPanelLine },
      ),
    ],
  },
  {
    category: { desc: '基金', value: [4000, 4010] },
    fields: [
      ...spotHead,
      ...stockTurnover,
      ...fields(`
        business_amount_out=外盘 business_amount_in=内盘 up_px=涨停 down_px=跌停 iopv=净值
        premium=溢价率
      `),
    ],
  },
  {
    category: { desc: 'Reits基金', value: [4030] },
    fields: [
      ...spotHead,
      ...fields(`
        business_amount=总量 business_balance=金额 amplitude=振幅 vol_ratio=量比
        business_amount_out=外盘 business_amount_in=内盘 up_px=涨停 down_px=跌停
      `),
    ],
  },
  {
    category: { desc: '债券', value: [5000] },
    fields: [
      ...spotHead,
      ...fields(`
        business_amount=总量 business_balance=金额 business_amount_out=外盘
        business_amount_in=内盘
      `),
    ],
  },
  {
    category: { desc: '可转债券', value: [5001, 5030] },
    fields: [
      ...spotHead,
      ...fields(`
        business_amount=总量 business_balance=金额 wavg_px=均价 vol_ratio=量比
        business_amount_out=外盘 business_amount_in=内盘
      `),
    ],
  },
  {
    category: { desc: '北交所可转债', value: [5020] },
    fields: fields(`
      last_px=最新 preclose_px=昨收 px_change_rate=涨幅 px_change=涨跌 business_amount=总量
      business_balance=金额
    `),
  },
  {
    category: { desc: '指数', value: [6000, 6070, 6080, 6090, 6030] },
    fields: [
      ...spotHead,
      ...fields(
        `
          vol_ratio=量比 amplitude=振幅 business_amount=总量 rise_count=上涨 business_balance=金额
          flat_count=平盘 turnover_ratio=换手 fall_count=下跌 pe_rate=市盈[静] dyn_pb_rate=市净率
        `,
        { pe_rate: basicPanel, dyn_pb_rate: basicPanel },
      ),
    ],
  },
  {
    category: { desc: '香港指数', value: [6010] },
    fields: [
      ...spotHead,
      ...fields(
        `
          amplitude=振幅 business_balance=金额 pe_rate=市盈率 dyn_pb_rate=市净率
        `,
        { pe_rate: basicPanel, dyn_pb_rate: basicPanel },
      ),
    ],
  },
  {
    category: { desc: '期货交易所商品指数', value: [6060] },
    fields: [
      ...futuresHead,
      ...fields(`
        amplitude=振幅 wavg_px=均价 business_amount=总量 business_balance=金额
      `),
    ],
  },
  {
    category: { desc: '全球指数', value: [6020] },
    fields: [...spotHead, ...fields('amplitude=振幅 preclose_px=昨收')],
  },
  {
    category: { desc: '外汇人民币即期', value: [7060] },
    fields: fields(`
      last_px=最新 spread=点差 px_change=涨跌PIP high_px=最高 px_change_rate=涨幅 low_px=最低
      open_px=开盘 business_final_px=上末笔 median_price=中间价 special_close_px=16:30收盘
    `),
  },
  {
    category: { desc: '外汇外币对即期', value: [7070] },
    fields: fields(`
      last_px=最新 spread=点差 px_change=涨跌PIP high_px=最高 px_change_rate=涨幅 low_px=最低
      open_px=开盘 business_final_px=上末笔
    `),
  },
  {
    category: { desc: '远期外汇', value: [7010] },
    fields: fields(`
      last_px=最新 high_px=最高 px_change_rate=涨幅 low_px=最低 open_px=开盘
      business_final_px=上末笔
    `),
  },
  {
    category: { desc: '掉期外汇', value: [7020] },
    fields: fields(`
      last_px=最新 spread=点差 px_change=涨跌 high_px=最高 px_change_rate=涨幅 low_px=最低
      open_px=开盘 business_final_px=上末笔
    `),
  },
  {
    category: { desc: '中间价外汇', value: [7030] },
    fields: fields(`
      last_px=最新 px_change=涨跌PIP px_change_rate=涨幅 business_final_px=上末笔
    `),
  },
  {
    category: { desc: '国际外汇', value: [7040] },
    fields: fields(
      `
        last_px_buy=最新买价 last_px_sell=最新卖价 px_change_rate_buy=买价涨幅 px_change=涨跌PIP
        open_px_buy=开盘买价 open_px_sell=开盘卖价 high_px_buy=最高买价 high_px_sell=最高卖价
        low_px_buy=最低买价 low_px_sell=最低卖价
      `,
      {
        last_px_buy: against('business_final_px_buy'),
        last_px_sell: against('business_final_px_sell'),
        px_change_rate_buy: against(''),
        px_change: against(''),
        open_px_buy: against('business_final_px_buy'),
        open_px_sell: against('business_final_px_sell'),
        high_px_buy: against('business_final_px_buy'),
        high_px_sell: against('business_final_px_sell'),
        low_px_buy: against('business_final_px_buy'),
        low_px_sell: against('business_final_px_sell'),
      },
    ),
  },
  {
    category: { desc: '银行间汇率指数', value: [7050] },
    fields: spotHead,
  },
  {
    category: { desc: '银行间债券指数', value: [8000] },
    fields: [...spotHead, ...fields('business_amount=总量 business_balance=金额')],
  },
  {
    category: { desc: '银行间债券', value: [8010] },
    fields: [
      { id: 'last_px', name: '最新', type: '1', hasColor: true },
      { id: 'px_change', name: '涨跌BP', type: '1', hasColor: true },
      { id: 'best_last_px', name: '最优买', type: '2' },
      { id: 'best_last_px', name: '最优卖', type: '3' },
      { id: 'business_amount', name: '成交量', type: '1' },
      { id: 'last_px', name: '净价', type: '2' },
      { id: 'effective_duration', name: '久期', type: '1' },
      { id: 'convexity', name: '凸性', type: '1' },
      { id: 'open_px', name: '开盘净价', type: '2' },
      { id: 'open_px', name: '开盘YTM', type: '1' },
      { id: 'high_px', name: '最高净价', type: '2' },
      { id: 'high_px', name: '最高YTM', type: '1' },
      { id: 'low_px', name: '最低净价', type: '2' },
      { id: 'low_px', name: '最低YTM', type: '1' },
    ],
  },
  {
    category: { desc: '银行间回购', value: [8030] },
    fields: fields(`
      last_px=最新 open_px=开盘 px_change=涨跌BP high_px=最高 wavg_px=均价 low_px=最低
    `),
  },
  {
    category: { desc: '银行间债券远期', value: [8040] },
    fields: [...spotHead, ...fields('settlement=结算 business_final_px=昨收')],
  },
  {
    category: { desc: '其他', value: [0] },
    fields: fields(
      `
        high_px=最高价 open_px=开盘价 business_amount=总量 low_px=最低价 preclose_px=昨收
        business_balance=成交额 pe_rate=市盈率 market_value=总市值 circulation_value=流通量
        amplitude turnover_ratio=换手率
      `,
      { amplitude: { name: '振   幅' } },
    ),
  },
  {
    category: { desc: '股转系统', value: [1060, 12000] },
    fields: [
      ...spotHead,
      ...stockTurnover,
      ...fields(`
        business_amount_out=外盘 business_amount_in=内盘 up_px=涨停 down_px=跌停
        total_shares=总股本 circulation_amount=流通股 market_value=总市值 circulation_value=流通值
        pe_rate=市盈[动] dyn_pb_rate=市净率
      `),
    ],
  },
  {
    category: { desc: '港股指定品种(债券,基金,涡轮,牛熊证)', value: [5010, 4020, 1040] },
    fields: [
      ...spotHead,
      ...fields(`
        business_amount=总量 business_balance=金额 amplitude=振幅 vol_ratio=量比
        business_amount_out=外盘 business_amount_in=内盘
      `),
    ],
  },
  {
    category: { desc: '黄金外汇', value: [13000] },
    fields: fields(`
      last_px=最新 spread=点差 px_change=涨跌 high_px=最高 px_change_rate=涨幅 low_px=最低
      open_px=开盘 business_final_px=上末笔
    `),
  },
  {
    category: { desc: '黄金外汇-远期', value: [13010] },
    fields: fields(`
      last_px=最新 high_px=最高 px_change_rate=涨幅 low_px=最低 open_px=开盘
      business_final_px=上末笔
    `),
  },
]
