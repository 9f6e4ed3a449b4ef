/*
 * Builds the list of columns for quote boards out of short tuples of id, caption and optional
 * subscription. Each tuple passes through column(), which adds only the properties that apply, and
 * group() then stamps the editor group on the result. The deeper order book levels are not written
 * out but come from depthFields as pairs of id and caption, spread in at the place where they
 * should appear. The fields that cannot be ranked are kept apart in a set of ids, so an entry
 * there holds for every column that shares the id, whatever its caption or group.
 */
import { words } from '../words'
import { depthFields } from './orderBook'

/** A column of a quote board. `id` and `name` together identify it. */
export interface BoardField {
  /** The field of the quote record that it shows. */
  id: string
  /**
   * The caption, which also tells columns with the same id apart: last_px appears as 现价 and as 净值,
   * and dyn_pb_rate as 市净率 and as 市净率(MRQ). Changing a caption therefore changes the identity of
   * the column for whatever refers to it by id and name.
   */
  name: string
  /** The group of the column editor; without one the editor does not offer the column. */
  from?: BoardFieldGroup
  /** The subscription that supplies the value, where the quote pushes do not. */
  funcid?: BoardSubscription
  /** Cells light up when a push changes them. */
  backgroundRemind?: 1
  /** Cells end with the field's own suffix, for captions that do not name it. */
  valueSuffix?: boolean
  /** How a board sorts by the column on the server, where not by the field itself. */
  sortInterface?: 'cross_market_sort' | 'premiumrate_sort'
  /**
   * Neither column() nor group() sets this, so no entry of quoteBoardTableFields carries it.
   */
  params?: { premium_rate_type: 1 | 2 | 3 }
}

/**
 * The subscription belongs to the column and not to the id. premium_rate names
 * subscribe_premium_rate in the fund and share_option groups but has no subscription under
 * convertible_bond, and circulation_amount needs the basic panel only as a fund column. Code that
 * finds a column by id alone gets the earlier entry, and in both cases that is the one without a
 * subscription.
 */
export type BoardSubscription =
  | 'subscribe_basic_panel'
  | 'subscribe_prepost'
  | 'subscribe_premium_rate'
  | 'subscribe_cross_market'

/** The groups of the column editor in their order. */
export const boardFieldGroups = {
  base_quotation: '基本行情',
  expand_quotation: '拓展行情',
  stock: '股票',
  bond: '债券',
  convertible_bond: '可转债',
  fund: '基金',
  future_goods: '期货',
  share_option: '期权',
  exponent: '指数',
} as const

/**
 * Derived from the keys above, so a new group is added there first, and a misspelt group passed to
 * group() does not compile.
 */
export type BoardFieldGroup = keyof typeof boardFieldGroups

/**
 * The third place stays empty for values that arrive with the quote pushes. Because it is
 * optional, the pairs that Object.entries makes of depthFields fit this type as they are and can
 * be spread among the handwritten rows.
 */
type Column = readonly [id: string, name: string, funcid?: BoardSubscription]

/**
 * As constants these two keep their exact text as their type, which the subscription type demands;
 * declared with let they would widen to string and the rows using them would not compile.
 */
const panel = 'subscribe_basic_panel'
const prepost = 'subscribe_prepost'

/**
 * Matched against the whole id, so it applies to every column of that id: both last_px columns
 * light up, the one captioned 净值 included. A longer id that merely begins with one of these, such
 * as px_change_rate_5days, does not match.
 */
const highlighted = new Set(['px_change_rate', 'last_px', 'px_change', 'buy_price', 'sell_price'])

/**
 * Spreading undefined or false adds nothing, so a column without a subscription or highlight lacks
 * the property altogether instead of holding an empty one. For example, ['prev_last_px', '盘前现价',
 * prepost] gets a funcid but no backgroundRemind, while ['px_change', '涨跌'] gets backgroundRemind:
 * 1 and no funcid.
 */
const column = ([id, name, funcid]: Column): BoardField => ({
  id,
  name,
  ...(funcid && { funcid }),
  ...(highlighted.has(id) && { backgroundRemind: 1 }),
})

/**
 * Keeps the order of the rows, which matters where ids repeat: market_value stands under stock as
 * 总市值 and later under future_goods as 持仓市值, so moving the futures group ahead would change what a
 * look-up by id returns. A column that the editor must not offer is passed to column() directly,
 * as the 净值 one is, and so has no group.
 */
const group = (from: BoardFieldGroup, columns: readonly Column[]): BoardField[] =>
  columns.map((entry) => ({ ...column(entry), from }))

/** Every column that a user may put on a board. A look-up by `id` alone takes the first one. */
export const quoteBoardTableFields: readonly BoardField[] = [
  ...group('base_quotation', [
    ['index', ''],
    ['prod_code', '代码'],
    ['prod_name', '名称'],
    ['px_change_rate', '涨幅%'],
    ['last_px', '现价'],
  ]),
  column(['last_px', '净值']),
  ...group('base_quotation', [
    ['px_change', '涨跌'],
    ['wavg_px', '均价'],
    ['min5_chgpct', '涨速%'],
    ['amplitude', '振幅%'],
    ['preclose_px', '昨收'],
    ['open_px', '开盘'],
    ['high_px', '最高'],
    ['low_px', '最低'],
    ['business_amount', '成交量'],
    ['business_balance', '金额'],
    ['current_amount', '现手'],
    ['business_amount_am', '盘后量'],
    ['business_balance_am', '盘后额'],
    ['business_count', '成交笔数'],
    ['turnover_ratio', '换手%'],
    ['w52_high_px', '52周最高价'],
    ['w52_low_px', '52周最低价'],
    ['vol_ratio', '量比'],
    ['entrust_rate', '委比%'],
    ['entrust_diff', '委差'],
    ['business_amount_out', '外盘'],
    ['business_amount_in', '内盘'],
    ['up_px', '涨停价'],
    ['down_px', '跌停价'],
    ['prev_last_px', '盘前现价', prepost],
    ['prev_change_rate', '盘前涨幅%', prepost],
    ['post_last_px', '盘后现价', prepost],
    ['post_change_rate', '盘后涨幅%', prepost],
    ['buy_price', '买价'],
    ...Object.entries(depthFields('buy_price', 2, 5)),
    ['sell_price', '卖价'],
    ...Object.entries(depthFields('sell_price', 2, 5)),
    ['buy_size', '买量'],
    ...Object.entries(depthFields('buy_size', 2, 5)),
    ['sell_size', '卖量'],
    ...Object.entries(depthFields('sell_size', 2, 5)),
  ]),
  ...group('expand_quotation', [
    ['updown_days', '连涨天数'],
    ['px_change_rate_5days', '5日涨幅%'],
    ['px_change_rate_10days', '10日涨幅%'],
    ['px_change_rate_20days', '20日涨幅%'],
    ['px_change_rate_60days', '60日涨幅%'],
    ['year_pxchange_rate', '年初至今涨幅%'],
    ['min1_chgpct', '1分钟涨幅%'],
    ['min3_chgpct', '3分钟涨幅%'],
    ['turnover_1mins', '1分钟成交额'],
    ['turnover_3mins', '3分钟成交额'],
    ['turnover_5mins', '5分钟成交额'],
    ...Object.entries(depthFields('buy_price', 6, 15)),
    ...Object.entries(depthFields('sell_price', 6, 15)),
    ...Object.entries(depthFields('buy_size', 6, 15)),
    ...Object.entries(depthFields('sell_size', 6, 15)),
  ]),
  ...group('stock', [
    ['special_marker', '分类标记'],
    ['eps_ttm', 'TTM每股收益'],
    ['bps', '每股净资产'],
    ['ttm_pe_rate', 'TTM市盈率'],
    ['static_pe_rate', '静态市盈率'],
    ['dynamic_pe_rate', '动态市盈率'],
    ['pe_fyl', '预测市盈率', panel],
    ['dyn_pb_rate', '市净率'],
    ['dyn_pb_rate', '市净率(MRQ)'],
    ['circulation_amount', '流通股本'],
    ['total_shares', '总股本'],
    ['circulation_value', '流通市值'],
    ['market_value', '总市值'],
    ['industry', '所属行业分类', panel],
    ['margin_tbalance', '融资余额', panel],
    ['margin_sbalance', '融券余额', panel],
    ['issue_px', '发行价格', panel],
    ['dividend_ratio', '股息率', panel],
    ['roe_ttm', 'TTM净资产收益率', panel],
    ['debt_assets_ratio', '资产负债率', panel],
    ['total_operating_revenue', '营业总收入', panel],
    ['operating_profit', '营业利润', panel],
    ['net_profit', '净利润', panel],
    ['roa', '总资产报酬率ROA', panel],
    ['gross_profit', '销售毛利润', panel],
    ['net_profit_ratio', '销售净利率', panel],
    ['tor_yoy', '营业总收入(同比)', panel],
    ['operating_profit_yoy', '营业利润(同比)', panel],
    ['net_profit_yoy', '净利润(同比)', panel],
    ['net_profit_cut_yoy', '归母净利润同比增长率', panel],
    ['rating', '投资评级', panel],
    ['rating_org_num', '评级家数', panel],
  ]),
  ...group('bond', [
    ['last_px_ytm', '最新YTM'],
    ['px_change_bp', '涨跌BP'],
    ['wavg_ytm', '加权YTM'],
    ['mac_duration', '久期'],
    ['convexity', '凸性'],
    ['effective_duration', '有效久期'],
    ['exercise_ytm', '行权YTM'],
    ['open_px_ytm', '开盘YTM'],
    ['high_px_ytm', '最高YTM'],
    ['low_px_ytm', '最低YTM'],
    ['preclose_px_ytm', '昨收YTM'],
    ['buy_ytm', '买一YTM'],
    ['sell_ytm', '卖一YTM'],
    ['interest_rate', '应计利息'],
    ['business_left_term', '剩余期限(年)', panel],
    ['info_is_namecn', '债券发行人', panel],
    ['floating_index', '参考利率', panel],
    ['expire_date', '到期日期', panel],
    ['ca_asr_mainrationg', '主体评级', panel],
    ['ca_asr_rationg', '债体评级', panel],
    ['maturity', '债券期限(年)', panel],
    ['info_ba_interestrate', '票面利率(当期)', panel],
    ['info_ba_issuerate', '票面利率(发行时)', panel],
    ['info_ba_remainsize', '债券余额(亿)', panel],
    ['info_op_next_exeprice_date', '最近行权日', panel],
  ]),
  ...group('convertible_bond', [
    ['debt_to_equity_px', '转股价格'],
    ['debt_to_equity_value', '转股价值'],
    ['premium_rate', '转股溢价率%'],
    ['straight_bond_value', '纯债价值'],
    ['straight_bond_premium_rate', '纯债溢价率%'],
    ['net_price', '净价'],
    ['cc_not_convertrate', '未转股比例', panel],
    ['last_yield_ratio', '纯债YTM'],
  ]),
  ...group('fund', [
    ['premium_rate', '折溢价率', 'subscribe_premium_rate'],
    ['fund_discount_value', '贴水值'],
    ['invest_advisor', '管理人', panel],
    ['unit_nv', '单位净值', panel],
    ['acc_unit_nv', '累计单位净值', panel],
    ['last_net_date', '最新交易日', panel],
    ['establish_date', '成立日期', panel],
    ['fund_expire_date', '到期日期', panel],
    ['end_shares', '最新份额(万份)', panel],
    ['circulation_amount', '场内流通份额', panel],
    ['info_m_manager', '基金经理', panel],
    ['info_m_asset', '基金规模', panel],
    ['info_m_company', '基金管理公司', panel],
    ['rr_in_singleweek', '周回报率%', panel],
    ['rr_in_singemonth', '月回报率%', panel],
    ['rr_in_threemonth', '三个月回报率%', panel],
    ['rr_in_sixmonth', '六个月回报率%', panel],
    ['rr_since_thisyear', '今年以来回报率%', panel],
    ['rr_in_singleyear', '一年回报率%', panel],
    ['rr_in_twoyear', '两年回报率%', panel],
    ['rr_in_threeyear', '三年回报率%', panel],
    ['rr_in_fiveyear', '五年回报率%', panel],
    ['rr_since_start', '成立以来回报率%', panel],
    ['f_e_rk_aap', '平均年化收益率%', panel],
    ['f_e_rk_mdd', '最大回撤%(成立至今)', panel],
  ]),
  ...group('future_goods', [
    ['settlement', '今结'],
    ['prev_settlement', '昨结'],
    ['amount', '持仓量'],
    ['amount_delta', '日增仓'],
    ['speculation_degree', '投机度'],
    ['market_value', '持仓市值'],
    ['contract_month', '交割月份', panel],
    ['delivery_date', '交割日期', panel],
    ['contract_unit', '合约乘数', panel],
    ['trade_unit', '每手单位', panel],
    ['margin_rate', '保证金比例', panel],
  ]),
  ...group('share_option', [
    ['leverage', '杠杆比率'],
    ['time_value', '时间价值'],
    ['inner_value', '内在价值'],
    ['premium_rate', '溢价比率', 'subscribe_premium_rate'],
    ['history_iv', '历史波动率'],
    ['implied_volatility', '隐含波动率'],
    ['theo_price', '理论价格'],
    ['delta_index', 'DELTA'],
    ['gamma_index', 'GAMMA'],
    ['theta_index', 'THETA'],
    ['vega_index', 'VEGA'],
    ['rho_index', 'RHO'],
    ['exercise_price', '行权价格', panel],
    ['end_trade_date', '最后交易日期', panel],
    ['remain_days', '剩余天数', panel],
  ]),
  ...group('exponent', [
    ['rise_count', '上涨家数'],
    ['fall_count', '下跌家数'],
    ['flat_number', '平盘家数'],
    ['member_count', '指数样本数量'],
    ['rise_rate', '上涨家数占比'],
    ['pe_rate', '指数静态市盈率', panel],
    ['member_dyn_pb_rate', '指数市净率', panel],
  ]),
]

/** What the quote servers cannot rank by: boards do not sort by it. */
export const unrankedFields: ReadonlySet<string> = new Set(
  words(`
    index prod_name debt_assets_ratio total_operating_revenue operating_profit net_profit roa
    gross_profit net_profit_ratio tor_yoy operating_profit_yoy net_profit_yoy net_profit_cut_yoy
    rating rating_org_num last_px_ytm px_change_bp wavg_ytm
  `),
)
