/** The groupings of stocks. Who belongs to what follows from each stock's own seed, unless it is well known. */

import { readRows } from './draft'

export const industries = (
  '银行 非银金融 房地产 医药生物 电子 计算机 通信 食品饮料 家用电器 汽车 基础化工 钢铁 有色金属 煤炭 ' +
  '石油石化 公用事业 机械设备 电力设备 国防军工 建筑装饰 建筑材料 交通运输 商贸零售 社会服务 传媒 ' +
  '农林牧渔 纺织服饰 轻工制造 环保 综合'
).split(' ')

/** The coarser industries of the securities commission, each with those that it holds. */
const commissionRows = readRows(`
  金融业 银行 非银金融
  制造业 电子 食品饮料 家用电器 汽车 基础化工 钢铁 机械设备 电力设备 国防军工 建筑材料 纺织服饰 轻工制造 综合
  房地产业 房地产
  医药制造业 医药生物
  信息技术业 计算机 通信
  批发零售业 商贸零售
  采矿业 有色金属 煤炭 石油石化
  建筑业 建筑装饰
  交通运输业 交通运输
  电力热力业 公用事业 环保
  农林牧渔业 农林牧渔
  文化体育业 社会服务 传媒
`)

export const commissionIndustries = commissionRows.map(([name = '']) => name)

const positionsIn = (rows: string[][]) =>
  industries.map((name) => rows.findIndex(([, ...held]) => held.includes(name)))

/** For each industry, the position of the commission's that holds it. */
export const commissionPositions = positionsIn(commissionRows)

/** Hong Kong's own industries, each with those that it holds. */
const hongKongRows = readRows(`
  能源业 煤炭 石油石化
  原材料业 基础化工 钢铁 有色金属
  工业 机械设备 电力设备 国防军工 交通运输
  非必需性消费 家用电器 汽车 商贸零售 社会服务 传媒 纺织服饰 轻工制造
  必需性消费 食品饮料 农林牧渔
  医疗保健业 医药生物
  电讯业 通信
  公用事业 公用事业 环保
  金融业 银行 非银金融
  地产建筑业 房地产 建筑装饰 建筑材料
  资讯科技业 电子 计算机
  综合企业 综合
`)

export const hongKongIndustries = hongKongRows.map(([name = '']) => name)

/** For each industry, the position of Hong Kong's that holds it. */
export const hongKongPositions = positionsIn(hongKongRows)

export const regions = (
  '北京 上海 广东 浙江 江苏 山东 福建 四川 湖北 湖南 安徽 河南 河北 辽宁 陕西 重庆 江西 天津 吉林 ' +
  '黑龙江 山西 云南 贵州 广西 海南 甘肃 新疆 内蒙古 宁夏 青海 西藏'
).split(' ')

export const concepts = (
  '人工智能 芯片 新能源汽车 锂电池 光伏 风电 储能 氢能源 机器人 工业互联网 大数据 云计算 数字经济 ' +
  '网络安全 区块链 数字货币 虚拟现实 智能驾驶 充电桩 特高压 核电 碳中和 稀土永磁 军民融合 大飞机 ' +
  '低空经济 卫星导航 商业航天 量子技术 第三代半导体 先进封装 存储芯片 消费电子 折叠屏 智能家居 ' +
  '创新药 中药 医疗器械 基因测序 养老产业 预制菜 白酒 乡村振兴 种业 跨境电商 免税 冰雪产业 ' +
  '国企改革 一带一路 长三角一体化 粤港澳大湾区 高股息'
).split(' ')
