/*
 * Makes up names of companies from lists of syllables and words, with the choices drawn from
 * hashes of a seed. Chinese names are retried with a rising attempt number until one is free, and
 * the name found is added to the caller's set. An English name is a single draw and may repeat, so
 * a caller that needs unique ones wraps it in withFreeName.
 */
import { hash, pick } from '../random'

/** Syllables from which names of listed companies are put together. */
const places =
  '华 中 国 东 南 北 江 海 京 沪 浙 苏 皖 粤 闽 鲁 豫 湘 鄂 川 渝 云 贵 陕 晋 冀 辽 吉 龙'.split(
    ' ',
  )
/**
 * The space at the end of the first string matters: without it 宝 and 万 would join into one entry.
 */
const firsts = (
  '恒 瑞 盛 泰 宏 鑫 天 金 新 长 永 兴 德 安 博 佳 汇 联 凯 科 嘉 远 大 明 光 正 利 通 信 荣 宝 ' +
  '万 百 同 创 润 海 星 海 雅 诚 亚 欧 美 康 华 昌 润 特 福 力 银 三 立 众 启 卓 致 领 先 思 迪'
).split(' ')
const seconds = (
  '达 源 丰 隆 泰 和 成 升 能 美 信 尔 特 威 凯 利 通 元 邦 康 力 维 沃 莱 斯 德 宇 芯 讯 腾 ' +
  '辰 宸 铭 科 泽 益 顺 翔 联 迅 捷 锐 朗 恒 航 晟 华 峰 岭 川 江 洋 立 国 普 拓 智 云 图 奥'
).split(' ')

/** What a company does stands at the end of its name; by industry. */
const endings: readonly (readonly string[])[] = [
  ['银行'],
  ['证券', '期货', '信托'],
  ['地产', '置业', '发展'],
  ['医药', '药业', '生物', '制药'],
  ['电子', '微电', '光电'],
  ['科技', '软件', '信息', '网络'],
  ['通信', '光通', '讯达'],
  ['食品', '乳业', '酒业', '饮品'],
  ['电器', '家居', '智家'],
  ['汽车', '汽配', '动力'],
  ['化工', '新材', '化学', '高科'],
  ['钢铁', '特钢', '管业'],
  ['铜业', '铝业', '锂业', '稀土'],
  ['煤业', '能源', '煤电'],
  ['石油', '油服', '燃气'],
  ['电力', '水电', '新能'],
  ['机械', '重工', '精工', '装备'],
  ['电气', '电缆', '储能'],
  ['航空', '航天', '军工'],
  ['建设', '建工', '路桥', '工程'],
  ['水泥', '建材', '玻璃'],
  ['物流', '港口', '高速', '海运'],
  ['商业', '百货', '超市', '电商'],
  ['旅游', '酒店', '文旅'],
  ['传媒', '影视', '出版'],
  ['农业', '种业', '牧业'],
  ['纺织', '服饰', '时尚'],
  ['纸业', '包装', '印刷'],
  ['环保', '环境', '水务'],
  ['股份', '集团', '控股'],
]

/** The first of some attempts whose name nobody has yet. */
export function withFreeName<T extends { name: string }>(
  make: (attempt: number) => T,
  taken: Set<string>,
): T {
  // Nothing bounds the loop, so make must return different names for different attempts and have
  // more of them than are taken.
  for (let attempt = 0; ; attempt++) {
    const made = make(attempt)
    if (taken.has(made.name)) continue
    taken.add(made.name)
    return made
  }
}

/** A name of four characters that no other company has. */
export function companyName(seed: number, industry: number, taken: Set<string>): string {
  for (let attempt = 0; ; attempt++) {
    // Divides by 2 to the power of 32 to turn the hash into a fraction. Each part number gives a
    // separate draw within an attempt.
    const h = (part: number) => hash(seed, attempt, part) / 4294967296
    const start =
      h(0) < 0.25
        ? pick(places, h(1)) + pick(seconds, h(2))
        : pick(firsts, h(1)) + pick(seconds, h(2))
    // Endings are found by position, so their order must follow that of the industries, and each
    // industry needs a row.
    const name = start + pick(endings[industry]!, h(3))
    // Also rejects a doubled syllable such as 泰泰, since 泰 is in both lists.
    if (!taken.has(name) && start[0] !== start[1]) {
      taken.add(name)
      return name
    }
  }
}

const englishStarts = (
  'Ameri Allied Apex Atlas Blue Bright Cedar Centra Clear Core Crest Delta Eagle East Ever First ' +
  'Global Grand Green Harbor High Inter Iron Key Lake Liberty Lumen Meridian Metro Nova North Omni ' +
  'Pacific Pine Prime Quanta River Sierra Silver Solar South Sterling Summit Terra Titan True Union ' +
  'Vector Vista West Zenith'
).split(' ')
const englishEnds = (
  'Bancorp Biosciences Brands Capital Dynamics Energy Financial Foods Health Holdings Industries ' +
  'Insurance Logistics Materials Media Networks Partners Pharma Properties Resources Robotics ' +
  'Semiconductor Software Systems Therapeutics Technologies Trust Utilities'
).split(' ')

/**
 * There are 51 starts and 28 ends, so 1428 names at most.
 */
export const englishName = (seed: number) =>
  `${pick(englishStarts, hash(seed, 1) / 4294967296)} ${pick(englishEnds, hash(seed, 2) / 4294967296)}`
