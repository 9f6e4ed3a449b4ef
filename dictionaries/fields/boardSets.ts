/*
 * Builds the default columns of each kind of board once, while the module loads, and finds the set
 * for a category. A set names its columns in a text of ids; `columns` parses it, fills names and
 * the `backgroundRemind` flag from the master list, then lays the set's own changes on top.
 * `findBoardSet` walks the finished array in order, so position matters where a number is listed
 * twice: 8030 resolves to 一般债券, not the later 国内债券. Numbers match exactly, so 2002.1 has its own
 * set and does not fall back to 2002. The string 'optional' matches no numeric list and so reaches
 * the watch list set at the end.
 */
import { captioned } from '../words'
import { type BoardField, quoteBoardTableFields } from './boardColumns'

/** The default columns of a kind of board. */
export interface BoardFieldSet {
  /**
   * The market categories it serves, or numbers that only boards use; "optional" stands for the watch
   * lists. Stored layouts are named after the whole list.
   */
  category: { desc: string; value: readonly number[] | 'optional' }
  /** How many columns stay in view at the left. */
  fixedColumnLen?: number
  /**
   * The first `fixedColumnLen` of these are the ones that stay in view, so an id added near the
   * front of a set pushes another column out of the fixed part. For 1010 the four are index,
   * special_marker, prod_code and prod_name; a new id before prod_name would leave prod_name to
   * scroll unless the length became 5. `findBoardSet` hands out the stored set itself, so callers
   * with the same category share this array. `readonly` guards it at compile time alone: copy it
   * before sorting or editing it for one board.
   */
  fields: readonly BoardField[]
}

/**
 * Columns by their ids: each is the first of the master list with that id. "id=caption" gives it
 * another caption, `changes` everything else.
 */
const columns = (
  ids: string,
  changes: Readonly<Record<string, Partial<BoardField>>> = {},
): readonly BoardField[] =>
  captioned(ids).map(({ id, caption }) => {
    // An id the master list lacks gives undefined here, and the column is still built: its name is
    // the caption from the text, or '' without one. Of a known field, just the name and the flag
    // are taken over; anything else a column needs, such as `funcid` or `params`, has to come
    // through `changes`. Those are spread last and therefore win. For 8021, "last_px=利率" takes the
    // name 利率 in place of the master's, and its `plain` change then clears a flag the master may
    // have set. A change keyed by an id that the text does not list has no effect.
    const known = masterColumns.get(id)
    return {
      id,
      name: caption ?? known?.name ?? '',
      ...(known?.backgroundRemind && { backgroundRemind: 1 }),
      ...changes[id],
    }
  })

/**
 * A Map keeps the last value set for a key, so the list is reversed to let the first field with an
 * id win: A1, B, A2 becomes A2, B, A1, and A1 replaces A2. The spread makes a copy first, because
 * `reverse` works in place and would otherwise turn round the array that other importers of
 * `quoteBoardTableFields` see. `columns` may stand above this line, since it reads the map only
 * when called, but `boardFieldSets` must stay below: its calls run at load, and reading a `const`
 * before its initialisation throws a ReferenceError.
 */
const masterColumns = new Map(
  [...quoteBoardTableFields].reverse().map((field) => [field.id, field]),
)

/**
 * Takes the flag off a column whose master field has it. The key must be present with the value
 * undefined: spread after `backgroundRemind: 1`, it overwrites the 1, whereas an empty object
 * would leave it in place. The effect is limited to the set that asks for it. In 1050 buy_price
 * and sell_price are cleared this way, while the same ids in 1010 keep what the master list says.
 * The key stays on the column, so test its value and not whether it exists.
 */
const plain = { backgroundRemind: undefined }
/**
 * The opposite of `plain`: sets the flag whatever the master field says, even if there is no such
 * field. The sets for 1023 and 1024 use it on the price and change rate of the H and B shares, and
 * 8011 and 8012 on buy_last_px. The value is the same 1 that `columns` writes for a flagged master
 * field, so code that reads a column cannot tell the two sources apart. `as const` keeps the type
 * at the literal 1, where a plain object would widen it to number.
 */
const highlighted = { backgroundRemind: 1 } as const
/**
 * Gives a column its `funcid`, which `columns` does not copy from the master list, so each set
 * that shows such a column has to pass it again. 1050 does so for four ids, the prev_ and post_
 * prices and rates; 1051 for two, as its text lists no post_ columns. Adding post_last_px to 1051
 * would thus take two edits, one in the text and one in the changes. The object is shared between
 * those ids, but spreading copies its value into each column, so the columns stay independent of
 * one another.
 */
const prepost = { funcid: 'subscribe_prepost' } as const
/**
 * Unlike `prepost`, this carries a `sortInterface` beside the `funcid`, and the two are kept in
 * one object so that a set cannot take one without the other. Both 1022 and 1033 apply it to the
 * same id, cross_nettradevalue, yet caption it differently, 昨日净买入额 and T-3日净买入额. The caption
 * therefore belongs in each set's text: a `name` put in here would be spread last and override
 * both.
 */
const netBuying = { funcid: 'subscribe_cross_market', sortInterface: 'cross_market_sort' } as const
/**
 * The type tells apart columns that the id alone does not: ab_ah_premium_rate stands for A/H in
 * 1023 with type 2 and for A/B in 1024 with type 1, while ah_ab_premium_rate, H/A, takes type 3. A
 * set that reuses the id for another pair must change the type along with the caption, or the
 * heading and the requested figure would disagree. Being a function, it makes a new `params`
 * object per call; the spread in `columns` is shallow, so a shared constant would leave several
 * columns holding the same one. The union rejects other types at compile time.
 */
const premium = (premium_rate_type: 1 | 2 | 3): Partial<BoardField> => ({
  funcid: 'subscribe_premium_rate',
  sortInterface: 'premiumrate_sort',
  params: { premium_rate_type },
})

/** The first set that holds a category is its set; boards without one show the first of all. */
export const boardFieldSets: readonly BoardFieldSet[] = [
  {
    category: { desc: '股票', value: [1010, 1020] },
    fixedColumnLen: 4,
    fields: columns(`
      index special_marker prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount turnover_ratio vol_ratio min5_chgpct market_value circulation_value
      ttm_pe_rate dyn_pb_rate amplitude buy_price sell_price open_px high_px low_px preclose_px
      updown_days px_change_rate_5days px_change_rate_10days px_change_rate_20days
      px_change_rate_60days year_pxchange_rate w52_high_px w52_low_px min1_chgpct min3_chgpct
      turnover_1mins turnover_3mins turnover_5mins dyn_pb_rate=市净率(MRQ)
    `),
  },
  {
    category: { desc: '沪深分类报价', value: [1021] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount turnover_ratio min5_chgpct market_value circulation_value ttm_pe_rate
      dyn_pb_rate
    `),
  },
  {
    category: { desc: '沪深港通-陆股通报价表头', value: [1022] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name last_px px_change_rate cross_nettradevalue=昨日净买入额
        business_balance vol_ratio business_amount turnover_ratio min5_chgpct market_value
        circulation_value ttm_pe_rate dyn_pb_rate
      `,
      { cross_nettradevalue: netBuying },
    ),
  },
  {
    category: { desc: 'AH股对比', value: [1023] },
    fixedColumnLen: 2,
    fields: columns(
      `
        index prod_name ab_ah_premium_rate=A/H溢价率% prod_code=A股代码 last_px px_change_rate
        business_balance vol_ratio h_prod_code=H股代码 h_last_px=现价 h_px_change_rate=涨幅%
        h_business_balance=金额 h_vol_ratio=量比 ah_ab_premium_rate=H/A溢价率%
      `,
      {
        ab_ah_premium_rate: premium(2),
        h_last_px: highlighted,
        h_px_change_rate: highlighted,
        ah_ab_premium_rate: premium(3),
      },
    ),
  },
  {
    category: { desc: 'AB股对比', value: [1024] },
    fixedColumnLen: 2,
    fields: columns(
      `
        index prod_name ab_ah_premium_rate=A/B溢价率% prod_code=A股代码 last_px px_change_rate
        business_balance vol_ratio b_prod_code=B股代码 b_last_px=现价 b_px_change_rate=涨幅%
        b_business_balance=金额 b_vol_ratio=量比
      `,
      { ab_ah_premium_rate: premium(1), b_last_px: highlighted, b_px_change_rate: highlighted },
    ),
  },
  {
    category: { desc: '其他指数-成分股', value: [1025] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      business_amount turnover_ratio min5_chgpct market_value circulation_value ttm_pe_rate
      dyn_pb_rate
    `),
  },
  {
    category: { desc: '成分股', value: [1026] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change vol_ratio min5_chgpct
      turnover_ratio business_amount business_balance amplitude market_value circulation_value
      ttm_pe_rate dyn_pb_rate open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '期股联动页面股票', value: [1027] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount turnover_ratio min5_chgpct vol_ratio market_value circulation_value
      ttm_pe_rate dyn_pb_rate
    `),
  },
  {
    category: { desc: '港股', value: [1030] },
    fixedColumnLen: 4,
    fields: columns(`
      index special_marker prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount turnover_ratio vol_ratio min5_chgpct market_value circulation_value
      ttm_pe_rate dyn_pb_rate amplitude buy_price sell_price open_px high_px low_px preclose_px
      updown_days px_change_rate_5days px_change_rate_10days px_change_rate_20days
      px_change_rate_60days year_pxchange_rate w52_high_px w52_low_px min1_chgpct min3_chgpct
      turnover_1mins turnover_3mins turnover_5mins
    `),
  },
  {
    category: { desc: '港股分类报价', value: [1031] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount turnover_ratio min5_chgpct market_value circulation_value ttm_pe_rate
      dyn_pb_rate
    `),
  },
  {
    category: { desc: '港股分类报价', value: [1032] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount min5_chgpct amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '沪深港通-港股通报价表头', value: [1033] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name last_px px_change_rate cross_nettradevalue=T-3日净买入额
        business_balance vol_ratio business_amount turnover_ratio min5_chgpct market_value
        circulation_value ttm_pe_rate dyn_pb_rate
      `,
      { cross_nettradevalue: netBuying },
    ),
  },
  {
    category: { desc: '美股', value: [1050] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name px_change_rate last_px px_change prev_last_px prev_change_rate
        post_last_px post_change_rate business_balance business_amount turnover_ratio vol_ratio
        min5_chgpct market_value circulation_value ttm_pe_rate amplitude buy_price sell_price
        open_px high_px low_px preclose_px updown_days px_change_rate_5days px_change_rate_10days
        px_change_rate_20days px_change_rate_60days year_pxchange_rate w52_high_px w52_low_px
        min1_chgpct min3_chgpct turnover_1mins turnover_3mins turnover_5mins
      `,
      {
        prev_last_px: prepost,
        prev_change_rate: prepost,
        post_last_px: prepost,
        post_change_rate: prepost,
        buy_price: plain,
        sell_price: plain,
      },
    ),
  },
  {
    category: { desc: '美股', value: [1051] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name last_px px_change_rate px_change prev_last_px prev_change_rate
        business_balance vol_ratio business_amount min5_chgpct amplitude open_px high_px low_px
        preclose_px
      `,
      { px_change: plain, prev_last_px: prepost, prev_change_rate: prepost },
    ),
  },
  {
    category: { desc: '股转系统', value: [1060] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount turnover_ratio vol_ratio min5_chgpct market_value circulation_value
      ttm_pe_rate dyn_pb_rate amplitude buy_price sell_price open_px high_px low_px preclose_px
      px_change_rate_5days px_change_rate_10days px_change_rate_20days px_change_rate_60days
      year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '期货', value: [2000, 2080] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount amount amount_delta vol_ratio speculation_degree amplitude prev_settlement
      settlement buy_price sell_price open_px high_px low_px preclose_px buy_size sell_size
      min5_chgpct market_value=持仓市值 px_change_rate_5days px_change_rate_10days
      px_change_rate_20days px_change_rate_60days year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '中国商品综合屏', value: [2001] },
    fixedColumnLen: 2,
    fields: columns(`
      index prod_name last_px px_change_rate px_change business_balance business_amount amount
      amount_delta vol_ratio amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '商品报价 / 国内期股联动', value: [2002, 2003] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount amount amount_delta vol_ratio speculation_degree amplitude prev_settlement
      settlement buy_price sell_price open_px high_px low_px preclose_px buy_size sell_size
    `),
  },
  {
    category: { desc: '商品报价-中金所国债期货', value: [2002.1] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change amplitude prev_settlement
      settlement open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '商品报价-中金商品指数', value: [2002.2] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change preclose_px
    `),
  },
  {
    category: { desc: '全球商品综合屏', value: [2081] },
    fixedColumnLen: 2,
    fields: columns(`
      index prod_name last_px px_change_rate px_change business_balance business_amount amount
      amount_delta vol_ratio amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '国际期货综合屏', value: [2082] },
    fixedColumnLen: 2,
    fields: columns(`
      index prod_name last_px px_change_rate px_change business_balance business_amount amount
      amount_delta vol_ratio amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '交易所套利合约', value: [2050] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_amount amplitude
      prev_settlement settlement buy_price sell_price open_px high_px low_px preclose_px
      buy_size sell_size
    `),
  },
  {
    category: { desc: '交易所自定义套利合约', value: [2060] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_amount amplitude
      buy_price sell_price open_px high_px low_px preclose_px buy_size sell_size
    `),
  },
  {
    category: { desc: '期权', value: [3010] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount amount amount_delta vol_ratio amplitude prev_settlement settlement
      buy_price sell_price open_px high_px low_px preclose_px buy_size sell_size
      px_change_rate_5days px_change_rate_10days px_change_rate_20days px_change_rate_60days
      year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '商品期权', value: [3011] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount amount amount_delta vol_ratio speculation_degree amplitude buy_price
      sell_price open_px high_px low_px prev_settlement
    `),
  },
  {
    category: { desc: '股指期权标的', value: [3012] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount vol_ratio min5_chgpct amplitude buy_price sell_price open_px high_px
      low_px preclose_px
    `),
  },
  {
    category: { desc: '期权', value: [3020] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount amount amount_delta vol_ratio amplitude prev_settlement settlement
      buy_price sell_price open_px high_px low_px preclose_px buy_size sell_size leverage
      time_value inner_value px_change_rate_5days px_change_rate_10days px_change_rate_20days
      px_change_rate_60days year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '基金', value: [4000, 4010] },
    fixedColumnLen: 4,
    fields: columns(`
      index special_marker prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount vol_ratio min5_chgpct amplitude buy_price sell_price open_px high_px
      low_px preclose_px premium_rate=折溢价率 fund_discount_value circulation_value
      px_change_rate_5days px_change_rate_10days px_change_rate_20days px_change_rate_60days
      year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '基金指数', value: [4001] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '场内基金', value: [4002] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount iopv=基金净值
    `),
  },
  {
    category: { desc: '香港基金', value: [4020] },
    fixedColumnLen: 4,
    fields: columns(`
      index special_marker prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount min5_chgpct amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: 'Reits基金', value: [4030] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount vol_ratio min5_chgpct amplitude buy_price sell_price open_px high_px
      low_px preclose_px
    `),
  },
  {
    category: { desc: '交易所债券', value: [5000] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount last_px_ytm px_change_bp mac_duration convexity effective_duration open_px
      high_px low_px preclose_px open_px_ytm high_px_ytm low_px_ytm preclose_px_ytm
    `),
  },
  {
    category: { desc: '债券重要指数', value: [5001] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '上海债券 深圳债券', value: [5002] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance
      business_amount vol_ratio amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '货币市场分类-上回购/深回购', value: [5003] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_bp wavg_px=加权平均利率 high_px low_px
      business_balance=成交额 data_timestamp=时间 market_date=日期
    `),
  },
  {
    category: { desc: '香港非股票品种', value: [5010, 1040] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate business_balance vol_ratio
      business_amount min5_chgpct amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '可转债', value: [5020, 5030] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount vol_ratio amplitude open_px high_px low_px preclose_px debt_to_equity_px
      debt_to_equity_value premium_rate straight_bond_value straight_bond_premium_rate net_price
      mac_duration convexity last_yield_ratio
    `),
  },
  {
    category: { desc: '指数', value: [6000, 6010, 6020, 6030] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount vol_ratio min5_chgpct amplitude open_px high_px low_px preclose_px
      rise_count fall_count flat_number member_count market_value circulation_value
      px_change_rate_5days px_change_rate_10days px_change_rate_20days px_change_rate_60days
      year_pxchange_rate w52_high_px w52_low_px
    `),
  },
  {
    category: { desc: '全球重要指数报价', value: [6001] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '沪深板块指数报价', value: [6002] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude market_value rise_count=涨家数 fall_count=跌家数 rise_grp=领涨股
    `),
  },
  {
    category: { desc: '沪深重点指数', value: [6003] },
    fixedColumnLen: 4,
    fields: columns(`
      prod_name last_px px_change_rate
    `),
  },
  {
    category: { desc: '其他指数', value: [6004] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '港股指数报价', value: [6011] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '全球指数', value: [6021, 6022, 6023] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change amplitude open_px high_px
      low_px preclose_px
    `),
  },
  {
    category: { desc: '全球指数', value: [6024] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name last_px px_change_rate px_change business_balance vol_ratio
      amplitude open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '关联报价-所属板块', value: [6031] },
    fixedColumnLen: 4,
    fields: columns(
      `
        prod_name blockName=类型 px_change_rate rise_count
      `,
      { px_change_rate: plain },
    ),
  },
  {
    category: { desc: '关联报价-板块信息', value: [6032] },
    fixedColumnLen: 4,
    fields: columns(`
      prod_code prod_name last_px px_change_rate buy_price=买入价 sell_price=卖出价 buy_size
      sell_size business_amount min5_chgpct
    `),
  },
  {
    category: { desc: '板块热点', value: [6033] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name=板块名称 px_change_rate last_px px_change min5_chgpct vol_ratio
      business_amount business_balance amplitude market_value rise_count=涨家数
      fall_count=跌家数 rise_grp=领涨股 open_px high_px low_px preclose_px
    `),
  },
  {
    category: { desc: '自定义Brisa指数', value: [6050] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name px_change_rate last_px px_change business_balance
        business_amount amount vol_ratio speculation_degree amplitude open_px high_px low_px
        preclose_px min5_chgpct
      `,
      { px_change_rate: plain, last_px: plain, px_change: plain },
    ),
  },
  {
    category: { desc: '期货交易所商品指数', value: [6060] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name px_change_rate last_px px_change amplitude open_px high_px
        low_px preclose_px
      `,
      { px_change_rate: plain, last_px: plain, px_change: plain },
    ),
  },
  {
    category: { desc: '中证指数 / Brisa新指数', value: [6070, 6080, 6090] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name px_change_rate last_px px_change business_balance
        business_amount open_px high_px low_px preclose_px market_value px_change_rate_5days
        px_change_rate_10days px_change_rate_20days px_change_rate_60days year_pxchange_rate
        w52_high_px w52_low_px
      `,
      { px_change_rate: plain, last_px: plain, px_change: plain },
    ),
  },
  {
    category: { desc: '外汇', value: [7000, 7010, 7020, 7030, 7040, 7050, 7060, 7070] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change open_px high_px low_px
      preclose_px
    `),
  },
  {
    category: { desc: '汇率指数', value: [7051] },
    fixedColumnLen: 3,
    fields: columns(`
      index prod_code prod_name last_px=最新 px_change_rate px_change market_date=日期
    `),
  },
  {
    category: { desc: '一般债券', value: [8000, 8030, 8040] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount last_px_ytm px_change_bp mac_duration convexity effective_duration open_px
      high_px low_px preclose_px open_px_ytm high_px_ytm low_px_ytm preclose_px_ytm
    `),
  },
  {
    category: { desc: '国内债券', value: [8010, 8030] },
    fixedColumnLen: 4,
    fields: columns(`
      index prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount last_px_ytm px_change_bp mac_duration convexity effective_duration open_px
      high_px low_px preclose_px open_px_ytm high_px_ytm low_px_ytm preclose_px_ytm
    `),
  },
  {
    category: { desc: '债券分类报价', value: [8011] },
    fixedColumnLen: 3,
    fields: columns(
      `
        index prod_code prod_name buy_contributor_name=报买方 buy_volume_piece=买量
        buy_last_px=买净价 optimal_buy_last_px=最优买 optimal_sell_last_px=最优卖
        sell_last_px=卖净价 sell_volume_piece=卖量 sell_contributor_name=报卖方
        data_timestamp=时间 market_date=日期
      `,
      { buy_last_px: highlighted },
    ),
  },
  {
    category: { desc: '债券分类报价', value: [8012] },
    fixedColumnLen: 3,
    fields: columns(
      `
        index prod_code prod_name buy_contributor_name=报买方 buy_volume_piece=买量
        buy_last_px=买净价 sell_last_px=卖净价 sell_volume_piece=卖量 sell_contributor_name=报卖方
        data_timestamp=时间 market_date=日期
      `,
      { buy_last_px: highlighted },
    ),
  },
  {
    category: { desc: '货币市场分类-Shibor', value: [8021] },
    fixedColumnLen: 1,
    fields: columns(
      `
        contract_type=期限 last_px=利率 px_change_bp five_day_mean_value=5日均值
        ten_day_mean_value=10日均值 twenty_day_mean_value=20日均值 four_month_mean_value=120日均值
        market_date=日期
      `,
      { last_px: plain },
    ),
  },
  {
    category: { desc: '货币市场分类-回购定盘', value: [8022] },
    fixedColumnLen: 1,
    fields: columns(
      `
        business_term=代码 last_px=利率 px_change_bp five_day_mean_value=5日均值
        ten_day_mean_value=10日均值 twenty_day_mean_value=20日均值 four_month_mean_value=120日均值
        market_date=日期
      `,
      { last_px: plain },
    ),
  },
  {
    category: { desc: '货币市场分类-LPR', value: [8023] },
    fixedColumnLen: 1,
    fields: columns(
      `
        business_term=期限 last_px=利率 market_date=日期 px_change=环比涨跌
        three_month_mean_value=3月均值 twelve_month_mean_value=12月均值
      `,
      { last_px: plain, px_change: plain },
    ),
  },
  {
    category: { desc: '货币市场分类-银拆借/银质押/银买断', value: [8031] },
    fixedColumnLen: 1,
    fields: columns(
      `
        contract_type=代码 last_px=最新利率 px_change_bp jq_open_px=加权平均利率
        mean_px_change=均价涨跌BP high_px=最高利率 low_px=最低利率 business_balance=成交额
        data_timestamp=时间 market_date=日期
      `,
      { last_px: plain },
    ),
  },
  {
    category: { desc: '场外基金', value: [9000] },
    fixedColumnLen: 4,
    fields: columns(
      `
        index prod_code prod_name last_px=净值 px_change_rate rr_in_singleweek rr_in_singemonth
        rr_in_threemonth rr_in_sixmonth rr_since_thisyear rr_in_singleyear rr_in_threeyear
        rr_in_fiveyear rr_since_start f_e_rk_aap
      `,
      { last_px: plain, px_change_rate: plain },
    ),
  },
  {
    category: { desc: '全量', value: [0] },
    fields: columns(`
      index special_marker prod_code prod_name px_change_rate last_px px_change turnover_ratio
      vol_ratio amplitude open_px preclose_px high_px low_px min5_chgpct market_value buy_price
      sell_price buy_size sell_size business_balance business_amount pe_rate=市盈率 entrust_rate
      amount_delta amount prev_settlement business_amount_out=外盘成交量
      business_amount_in=内盘成交量 settlement current_amount total_shares w52_high_px
      w52_low_px circulation_value ttm_pe_rate dyn_pb_rate up_px down_px circulation_amount
      wavg_px=加权平均价 rise_count=涨家数 fall_count=跌家数 rise_grp=领涨股
      trade_status=交易状态 shares_per_hand=手数 speculation_degree hq_type_code=类型代码
      ab_ah_premium_rate=A/H溢价率% iopv=基金净值 debt_fund_value=基金净值
      last_business_balance=前成交额 last_net_price=最新净价 business_final_px=昨收YTM
    `),
  },
  {
    category: { desc: '自选股', value: 'optional' },
    fixedColumnLen: 4,
    fields: columns(`
      index special_marker prod_code prod_name px_change_rate last_px px_change business_balance
      business_amount turnover_ratio vol_ratio min5_chgpct market_value circulation_value
      ttm_pe_rate dyn_pb_rate amplitude px_change_rate_5days px_change_rate_10days
      px_change_rate_20days px_change_rate_60days year_pxchange_rate buy_price sell_price
      open_px high_px low_px preclose_px
    `),
  },
]

/** The columns of a market category, of a board's own number or of the watch lists. */
export const findBoardSet = (category: number | 'optional'): BoardFieldSet =>
  boardFieldSets.find(({ category: { value } }) =>
    value === 'optional' ? category === 'optional' : value.includes(category as number),
  ) ?? boardFieldSets[0]!
