import { words } from '@/dictionaries/words'
import { concepts, industries } from '../market/universe/sectors'

/**
 * What the lists of whole markets write about, at any hour: no line may tell of prices or deals of a market that may
 * be shut. In a line, "#" stands for a subject and "?" for a digit.
 */
interface Topic {
  subjects: readonly string[]
  /** The lines' number has no divisor in common with that of the subjects, so that a page repeats no headline. */
  lines: readonly string[]
}

const topic = (subjects: string | readonly string[], lines: string): Topic => ({
  subjects: typeof subjects === 'string' ? words(subjects) : subjects,
  lines: words(lines),
})

const sectors = topic(
  industries,
  `#行业前三季度营收同比增长?% 机构：#板块估值处于历史低位 ?家#公司披露业绩预告
   #行业迎政策支持，多地出台细则 本周?家机构调研#公司 北向资金连续?日增持#板块 #行业并购重组升温`,
)

const themes = topic(
  concepts,
  `#概念获机构密集调研 #产业规模较去年同期增长?% ?只#概念股本月获机构增持 #产业大会今日开幕
   #概念公司业绩分化，龙头订单饱满 #主题基金获净申购?亿元 #产业链公司回应订单传闻`,
)

const hongKong = topic(
  '腾讯控股 汇丰控股 香港交易所 中国移动 阿里巴巴-W 长和 内银股 内房股',
  `#获南向资金净买入?亿港元 大行上调#目标价 #沽空比率降至?% 券商：#派息率有望提升
   #成交活跃，相关窝轮受追捧 #获基金连续?日增持 恒指季检在即，#权重料有调整`,
)

const world = topic(
  '美股 日股 德国股市 英国股市 法国股市 韩国股市 印度股市 澳大利亚股市',
  `#财报季开启，科技股指引受关注 #基金连续?周获资金流入 投行上调#明年目标点位 #回购规模同比增长?%
   利率前景未明，#成交趋于清淡 #本月迎来?宗新股上市 机构：#盈利预期趋于稳定`,
)

const funds = topic(
  '宽基ETF 债券基金 货币基金 QDII基金 公募REITs 红利主题基金 指数增强基金 养老目标基金',
  `#本周净申购?亿元 ?只#今日起发行 多家公司下调#费率 #年内分红超?0亿元
   #规模再创新高 基金经理：#配置价值显现 部分#暂停大额申购`,
)

const bonds = topic(
  '国债 国开债 地方债 城投债 同业存单 可转债 二级资本债 绿色债券',
  `本周#计划发行?00亿元 #招标获?倍认购 境外机构连续?个月增持# 机构：#供给压力可控
   资金面平稳，#交投活跃 理财资金加大#配置 #托管量环比增加?0亿元`,
)

const goods = topic(
  '沪金 沪铜 沪铝 螺纹钢 铁矿石 焦炭 豆粕 白糖 PTA 甲醇',
  `#仓单较上周减少?% 交易所调整#合约保证金比例 #主力合约移仓换月 #现货成交回暖，基差走强
   #下游开工率回升?个百分点 #前二十名席位净多单增加 机构：#短期维持区间震荡`,
)

const worldGoods = topic(
  'COMEX黄金 COMEX白银 伦铜 伦铝 WTI原油 布伦特原油 CBOT大豆 ICE原糖',
  `#投机净多头增加?% 投行上调#明年均价预测 #库存连续?周下降 #近远月价差收窄
   供应扰动再起，#波动加大 #期权持仓创?个月新高 假期临近，#交投清淡`,
)

const currencies = topic(
  '欧元 日元 英镑 澳元 加元 瑞郎 新西兰元 美元指数',
  `#投机净头寸连续?周增加 通胀数据公布在即，#窄幅波动 #隐含波动率降至?个月低位 投行调整#年末预测
   利差变化主导#走势 月末资金流动扰动# 机构：#短线关注前期高点`,
)

const centralBanks = topic(
  '中国人民银行 美联储 欧洲央行 日本央行 英国央行 澳洲联储 加拿大央行 瑞士央行',
  `#公布货币政策会议纪要 #官员：政策将取决于数据 #发布金融稳定报告 #：通胀预期总体稳定
   #续签双边本币互换协议 调查：?位经济学家预计#按兵不动 #公布最新资产负债表`,
)

const onshore = topic(
  '美元 欧元 日元 港元 英镑 澳元 新加坡元 加元',
  `人民币对#中间价报价行增至?家 人民币对#即期成交量环比增长?% 人民币对#掉期点窄幅波动 企业#结汇意愿回升
   银行间人民币对#做市商增至1?家 #远期购汇需求平稳 交易员：人民币对#料双向波动`,
)

const offshore = topic(
  '香港 新加坡 伦敦 法兰克福 悉尼 迪拜 首尔 多伦多',
  `#离岸人民币存款环比增长?% #市场人民币交叉盘交投活跃 ?0亿元人民币债券在#发行 #人民币清算量创新高
   #离岸人民币拆息回落 #时段境内外汇差收窄 #企业人民币结算占比升至1?%`,
)

const bondNotices = topic(
  '华东能源 长江城投 南方交通 北辰建设 中原高速 海西港务 西部矿投 东湖高新',
  `#：第?期中期票据付息公告 #：第?期短期融资券发行情况公告 #：主体及相关债项跟踪评级报告
   #：第?期公司债券兑付及摘牌公告 #：关于召开债券持有人会议的通知 #：第?期中期票据募集说明书
   #：关于票面利率调整及回售实施的公告`,
)

/** By the code of a category of news, or the number of one of notices. */
const categories = new Map<string, Topic[]>([
  ['material_stock_hs', [sectors]],
  ['material_stock_hs_fast', [themes]],
  ['material_stock_hk', [hongKong]],
  ['material_stock_global', [world]],
  ['material_fund', [funds]],
  ['material_bond', [bonds]],
  ['material_future_internal', [goods]],
  ['material_future_external', [worldGoods]],
  ['material_future_global', [worldGoods, goods]],
  ['material_foreign_all', [currencies, onshore, centralBanks]],
  ['material_foreign_offshore', [offshore, currencies]],
  ['material_foreign_centralbank', [centralBanks]],
  ['material_foreign_cfets_rmb', [onshore]],
  ['material_foreign_cfets_all', [onshore, offshore]],
  ['20073', [bondNotices]],
])

export const isCategory = (category: string) => categories.has(category)

/** The headline of a category's item. Its topics take turns. */
export function topicHeadline(category: string, slot: number, seed: number): string {
  const topics = categories.get(category)!
  const { subjects, lines } = topics[slot % topics.length]!
  const turn = Math.floor(slot / topics.length)
  return lines[turn % lines.length]!.replace('?', String(2 + (seed % 8))).replace(
    '#',
    subjects[turn % subjects.length]!,
  )
}
