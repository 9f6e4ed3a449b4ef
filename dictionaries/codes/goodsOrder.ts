/*
 * Lays out the commodity board as an ordered table of tabs, each with its ordered sub-tabs. Three
 * small builders expand compact input into one common shape: a string of variety names, a record
 * of types with captions, or ready entries that open product pages. The key of a group says which
 * field of a product its entry values are to be compared with, so key and values must change
 * together. The table is built once, when the module loads.
 */
import { words } from '../words'

/** A sub-tab of the commodity board. */
export interface GoodsOrderEntry {
  /** The variety's name or type; several types share one sub-tab. */
  value: string | readonly string[]
  /**
   * Caption of the sub-tab. It is also the matched value in groups built by byName, so rewording
   * it there changes what is matched.
   */
  name: string
  /** The sub-tab shows a page of its own products instead of jumping within the tab's list. */
  isPagination?: boolean
  /** Where its products come from. */
  marketCodes?: readonly string[]
  /** Leaves only the variety indices of the products. */
  filter?: boolean
  /**
   * Set to false by the two entries of the last group and left undefined by the others. A plain
   * truthiness test can't tell these two cases apart.
   */
  showOther?: boolean
}

/** The order of the sub-tabs of one tab of the commodity board. */
export interface GoodsOrderGroup {
  /** The caption of the tab. */
  name: string
  /** What the entries are matched by. */
  key: 'name' | 'hq_type_code'
  /**
   * Under the key hq_type_code the values come in two forms: with the prefix, as in "FC.LE", from
   * byType, and bare, as in "CFI", from productPages.
   */
  orders: readonly GoodsOrderEntry[]
}

/**
 * Blanks and line breaks part the names, so a variety name can't contain one. "原油 低硫燃油" gives two
 * entries, the first with 原油 as both value and caption.
 */
const byName = (name: string, varieties: string): GoodsOrderGroup => ({
  name,
  key: 'name',
  orders: words(varieties).map((variety) => ({ value: variety, name: variety })),
})

/**
 * The sub-tabs follow the key order of the record. Keys such as "6A" keep their written place, but
 * one made of digits alone would move to the front, as JavaScript lists integer keys first.
 */
export const byType = (name: string, types: Record<string, string>): GoodsOrderGroup => ({
  name,
  key: 'hq_type_code',
  orders: Object.entries(types).map(([type, caption]) => ({ value: `FC.${type}`, name: caption })),
})

/**
 * The flag comes after the spread, so it wins over one set in an entry, and the entries passed in
 * stay unchanged.
 */
const productPages = (name: string, orders: readonly GoodsOrderEntry[]): GoodsOrderGroup => ({
  name,
  key: 'hq_type_code',
  orders: orders.map((entry) => ({ ...entry, isPagination: true })),
})

/**
 * Captions are unique only within a tab: 豆粕 stands under 大商所, 夜盘合约 and CBOT, so look an entry up
 * in its group.
 */
export const goodsOrder: readonly GoodsOrderGroup[] = [
  byName('中金所', '沪深 上证 中证 中指 十债 五债 二债'),
  byName(
    '上期所',
    '沪铜 沪铝 沪锌 沪铅 沪镍 沪锡 沪金 沪银 螺纹 线材 沥青 热卷 橡胶 纸浆 不锈钢 燃油',
  ),
  byName('上能源', '原油 低硫燃油 20号胶 国际铜'),
  byName(
    '大商所',
    '豆粕 豆油 豆一 豆二 玉米 棕榈 PP PVC 塑料 乙二醇 苯乙烯 铁矿 焦炭 焦煤 淀粉 鸡蛋 生猪 粳米 LPG 纤板 胶板',
  ),
  byName(
    '郑商所',
    `
      PTA 甲醇 玻璃 白糖 棉花 菜粕 菜籽 菜油 苹果 纯碱 硅铁 锰硅 短纤 动力煤 尿素 红枣
      花生 棉纱 粳稻 晚稻 早稻 普麦 强麦
    `,
  ),
  byName(
    '夜盘合约',
    `
      沪铜 沪铝 沪锌 沪铅 沪镍 沪锡 沪金 沪银 螺纹 热卷 燃油 沥青 橡胶 纸浆 不锈钢 原油
      低硫燃油 20号胶 国际铜 PTA 甲醇 玻璃 白糖 棉花 菜粕 菜油 纯碱 短纤 动力煤 棉纱 豆粕 豆油
      豆一 豆二 玉米 棕榈 PP PVC 塑料 乙二醇 苯乙烯 铁矿 焦炭 焦煤 淀粉 粳米 LPG
    `,
  ),
  byType('CME', {
    LE: '活牛',
    GF: '育肥牛',
    HE: '瘦肉猪',
    ES: '标普500指数',
    MES: '微型标普500指数',
    EMD: '标普中盘400指数',
    NKD: '日经指数美元',
    NIY: '日经指数日元',
    NQ: '纳斯达克100指数',
    MNQ: '微型纳斯达克100指数',
    RTY: '罗素2000指数',
    M2K: '微型罗素2000指数',
    MPC: 'MPC SONIA',
    SON: 'IMM SONIA',
    SR3: '三个月SOFR',
    SR1: '一个月SOFR',
    '6A': '澳元',
    '6J': '日元',
    '6E': '欧元',
    GE: '欧洲美元利率',
    '6B': '英镑',
    '6N': '纽元',
    '6C': '加元',
    '6M': '墨西哥比索',
    '6S': '瑞郎',
    GLB: '一个月欧洲美元',
  }),
  byType('CBOT', {
    ZS: '大豆',
    ZC: '玉米',
    ZW: '小麦',
    ZO: '燕麦',
    ZR: '稻谷',
    ZL: '豆油',
    ZM: '豆粕',
    KE: '堪萨斯小麦',
    XC: '迷你玉米',
    XK: '迷你大豆',
    XW: '迷你小麦',
    ZT: '2年美债',
    ZF: '5年美债',
    ZN: '10年美债',
    ZB: '30年美债',
    TN: '超10年美债',
    UB: '超30年美债',
    ZQ: '30天联邦基金',
    YM: '道琼斯指数',
    MYM: '微型道琼斯指数',
  }),
  byType('COMEX', {
    GC: '黄金',
    SI: '白银',
    QO: '迷你黄金',
    QI: '迷你白银',
    MGC: '微黄金',
    HG: '铜',
    QC: '迷你铜',
    SGU: '上海金(美元)',
    SGC: '上海金(离岸人民币)',
    ALI: '铝',
    ZNC: '锌',
  }),
  byType('NYMEX', {
    CL: 'WTI原油',
    QM: '迷你原油',
    BZ: '布伦特原油',
    NG: '天然气',
    QG: '迷你天然气',
    RB: '汽油',
    HO: '燃油',
    PL: '铂金',
    PA: '钯金',
  }),
  byType('ICE美国', {
    CT: '美棉花',
    SB: '美糖11号',
    CC: '美可可',
    KC: '美咖啡',
    OJ: '美橙汁',
    DX: '美元指数',
    FNG: '美国龙头科技指数',
    YG: '小型黄金',
    YI: '小型白银',
  }),
  byType('ICE欧洲', {
    BRN: '布伦特原油',
    G: '低硫柴油',
    WBS: 'WTI原油',
    UHO: '取暖油',
    UHU: 'NYH RBOB汽油',
    C: '伦敦可可',
    RC: '罗布斯塔咖啡',
    W: '泛欧白糖',
    ATW: '鹿特丹煤炭',
    AFR: '理查德湾煤炭',
  }),
  productPages('中证商品指数', [
    { value: ['SECTOR'], name: '中证商品期货系列板块指数' },
    { value: 'CFI', name: '中证商品' },
    { value: ['CHEMI'], name: '中证能化指数' },
    { value: 'CFFEX', name: '中金所国债' },
    { value: ['CCIFM1FI', 'CCIFM2FI', 'CCIFM3FI'], name: '中证监控期货指数' },
    { value: 'CCCCI', name: '中金综合' },
  ]),
  productPages('商品指数', [
    { value: 'DRAQ-I', name: '商品大类指数', marketCodes: ['DRAQ-I'], showOther: false },
    {
      value: ['XSGE', 'XZCE', 'XDCE', 'XINE'],
      name: '商品品种指数',
      marketCodes: ['XSGE', 'XZCE', 'XDCE', 'XINE'],
      filter: true,
      showOther: false,
    },
  ]),
]
