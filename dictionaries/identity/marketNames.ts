/** What a market code begins or ends with, and its short name. The first row that fits decides. */
const shortNames: readonly [RegExp, string][] = [
  [/^XSHG(\.ESA|$)/, '沪A'],
  [/^XSHG\.ESB/, '沪B'],
  [/^XSHE(\.ESA|$)/, '深A'],
  [/^XSHE\.ESB/, '深B'],
  [/^XSHG\.KSH/, '科创板'],
  [/^NEEQ/, '新三板'],
  [/^(XSHO|XSGE-O|XDCE-O|XZCE-O)/, '期权'],
  [/^(CCFX|XSGE|XDCE|XZCE|XINE)/, '期货'],
  [/^(XHKG-[MGI]|XBHK)/, '港股'],
  [/^XHKG-SZ/, '深港通'],
  [/^(XNYS|XASE|XNAS|XBUS\.ZG|XBUS\.MX)/, '美股'],
  [/^XBHS|.MRI$/, '指数'],
  [/.D$/, '债券'],
  [/.EU$|^XSH[GE]\.EM/, '基金'],
  [/^FXCFES/, '外汇'],
]

/** The short name of a market: "XSHE.ESB" → 深B. */
export const getMarketNameByCode = (marketCode: string) =>
  shortNames.find(([pattern]) => pattern.test(marketCode))?.[1] ?? '沪A'

/** By the fundamentals' category, with the exchange where it matters; "*" stands for the rest. */
const categoryNames: Readonly<Record<string, string>> = {
  '101XSHG': '沪A主板',
  '101XSHE': '深A主板',
  '102XSHG': '上海B股',
  '102XSHE': '深圳B股',
  '204XSHG': '上海基金',
  '204XSHE': '深圳基金',
  '206XSHG': '上海基金',
  '206XSHE': '深圳基金',
  103: '股转系统',
  104: '优先股',
  105: '港股',
  106: '创业板',
  107: '科创板',
  108: 'CDR',
  208: '香港基金',
  301: '股票指数',
  302: '基金指数',
  303: '债券指数',
  304: '理财指数',
  305: '期货指数',
  306: '汇率指数',
  307: '组合指数',
  309: '利率指数',
  501: '国债',
  502: '地方债',
  503: '央行票据',
  504: '同业存单',
  505: '金融债',
  506: '金融债',
  507: '企业债',
  508: '公司债',
  512: '中期票据',
  513: '短融',
  514: '超短融',
  515: '次级债',
  516: '可转债',
  522: '回购',
  523: '拆借',
  524: '大额存单',
  525: '利率互换',
  526: '借券借贷',
  527: '远期利率',
  610: '商品期货',
  620: '货币期货',
  630: '利率期货',
  640: '股指期货',
  701: '股票期权',
  702: 'ETF期权',
  703: '商品期权',
  704: '股指期权',
  705: '外汇期权',
  801: '外汇即期',
  802: '外汇远期',
  803: '外汇掉期',
  905: '香港权证',
  '2*OF': '场外基金',
  '1*': '股票',
  '2*': '基金',
  '3*': '指数',
  '4*': '现货',
  '5*': '债券',
  '6*': '期货',
  '7*': '期权',
  '8*': '外汇',
  '9*': '权证',
}

/** The caption of a fundamentals category: 516 → 可转债. */
export function getMarketName(category: number | string, exchange = ''): string {
  const text = String(category)
  const family = `${text.charAt(0)}*`
  const keys = [text + exchange, text, family + exchange, family]
  return keys.map((key) => categoryNames[key]).find(Boolean) ?? '其他'
}
