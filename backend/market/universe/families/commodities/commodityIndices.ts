/*
 * Turns tables of index rows into family members whose prices are weighted sums of main futures
 * contracts. Each basket is expanded into variety letters, which then settle both the trading
 * hours and the price. Weights are fixed at one shared base minute, so an index equals its base
 * there and afterwards moves only with its contracts. Both families go through the same builder
 * and differ in their tables and family defaults.
 */
import { once } from '@/dictionaries/once'
import { words } from '@/dictionaries/words'
import { kinds, type KindName } from '../../../kinds'
import { DAY, type Series } from '../../../models/walk'
import { dayOfDate } from '../../../time/calendar'
import { tradeRules, type RuleName } from '../../../time/rules'
import { readRows } from '../../draft'
import type { Family, Ground, Member } from '../../family'
import { mainKey } from './futures'
import { varietyRows } from './varieties'

/** The varieties that stand for a sector. */
const sectors: Record<string, string> = {
  precious: 'AU AG',
  metals: 'CU AL ZN NI SN',
  steel: 'RB HC I J JM',
  building: 'RB FG V',
  energy: 'SC FU LU BU PG',
  chemicals: 'TA MA PP L EG RU',
  oils: 'M Y P OI RM',
  grain: 'C CS RR WH',
  soft: 'SR CF AP CJ',
  farm: 'M Y P C SR CF LH JD',
  industry: 'CU AL RB I SC TA MA RU',
  all: 'AU CU AL RB I SC TA MA M Y C SR',
}

/** The close at which every index stood at its base. */
const baseMinute = dayOfDate(20211231) * DAY + 900

/** A basket names sectors and varieties, joined by "+". */
const varietiesOf = (basket: string) =>
  basket.split('+').flatMap((part) => words(sectors[part] ?? part))

/** Main contracts in equal parts. */
function indexOf(varieties: string[], base: number, { priceOf }: Ground): Series {
  // A variety named twice in a basket would count twice, as nothing here removes duplicates.
  const prices = varieties.map((letters) => priceOf(mainKey(letters)))
  // Each contract gets an equal share of the base, turned into a fixed quantity by its price at
  // the base minute. With a base of 1000 and two metals, each starts at 500 points, whatever its
  // own price level.
  const factors = prices.map((price) => base / prices.length / price(baseMinute))
  // The quantities never change, so shares drift with prices: if one of those two metals gains 10%
  // and the other stands still, the index is 550 + 500 = 1050.
  return (minute) => prices.reduce((sum, price, index) => sum + price(minute) * factors[index]!, 0)
}

/** An index is open as long as one of its contracts. */
function longestRule(varieties: string[]): RuleName {
  // Column 6 of a variety's row holds its kind, and the kind gives the rule.
  const rules = varietyRows
    .filter(([letters = '']) => varieties.includes(letters))
    .map((row) => kinds[row[6] as KindName].rule)
  // Without a starting value, reduce throws if no variety matched. Among equally long rules the
  // one earliest in varietyRows stays.
  return rules.reduce((a, b) => (tradeRules[b].minutes > tradeRules[a].minutes ? b : a))
}

/** Type, code, name, basket and base. They trade what their contracts do. */
const membersOf = (table: string) => (ground: Ground) =>
  readRows(table).map(([type, code = '', name = '', basket = '', base], index): Member => {
    // A part that is no sector is read as letters, so "all+AG+ZN" gives 12 + 2 = 14 varieties.
    const varieties = varietiesOf(basket)
    const isOfBonds = type === 'CFFEX'
    // Nobody settles these: they change from the close before.
    const isUnsettled = type === 'CCCCI'
    // Spreading false adds no key, so other rows carry no kind or category of their own.
    return {
      type,
      code,
      name,
      ...(isOfBonds && { kind: 'treasuryFuture' }),
      ...(isUnsettled && { category: 309 }),
      traits: {
        decimals: isOfBonds ? 3 : 2,
        levels: 0,
        limit: 0,
        multiplier: 40,
        rule: longestRule(varieties),
        isDear: true,
      },
      // Contracts are looked up on first use and then kept. The classification is the row's place
      // in its table, counted from 1: 100001 stands tenth and gets "10". Inserting or moving a row
      // therefore renumbers those after it.
      pricing: () => ({
        price: indexOf(varieties, Number(base), ground),
        contracts: once(() => varieties.map((letters) => ground.find(mainKey(letters))!)),
        fields: { contract_classification: String(index + 1) },
      }),
    }
  })

/** Most indices of CCI are settled every day, as their futures are. */
const cciIndices: Family = {
  market: 'CCI',
  type: 'CFI',
  typeNames: {
    SECTOR: '板块指数',
    CFI: '中证商品',
    CHEMI: '能化指数',
    CFFEX: '中金所国债',
    CCIFM1FI: '监控综合指数',
    CCIFM2FI: '监控大类指数',
    CCIFM3FI: '监控板块指数',
    CCCCI: '中金综合',
  },
  kind: 'future',
  category: 620,
  members: membersOf(`
    SECTOR 606001 中证贵金属期货指数 precious 1000
    SECTOR 606002 中证有色金属期货指数 metals 1000
    SECTOR 606003 中证黑色期货指数 steel 1000
    SECTOR 606004 中证建材期货指数 building 1000
    SECTOR 606005 中证能源期货指数 energy 1000
    SECTOR 606006 中证化工期货指数 chemicals 1000
    SECTOR 606007 中证油脂油料期货指数 oils 1000
    SECTOR 606008 中证谷物期货指数 grain 1000
    SECTOR 606009 中证软商品期货指数 soft 1000
    CFI 100001 中证商品期货指数 all 1800
    CFI 100002 中证农产品期货指数 farm 1300
    CFI 100003 中证工业品期货指数 industry 2100
    CHEMI 607001 中证能化期货指数 energy+chemicals 1000
    CHEMI 607002 中证油化工期货指数 SC+TA+PP+L+EB 1000
    CHEMI 607003 中证煤化工期货指数 MA+V+UR+EG 1000
    CFFEX 608002 2年期国债期货指数 TS 100
    CFFEX 608005 5年期国债期货指数 TF 100
    CFFEX 608010 10年期国债期货指数 T 100
    CCIFM1FI 609001 监控商品期货指数 all+LH+FG 1500
    CCIFM2FI 609011 监控农产品期货指数 farm+OI 1200
    CCIFM2FI 609012 监控工业品期货指数 industry+FG 1600
    CCIFM3FI 609021 监控钢铁期货指数 RB+HC+SS 1100
    CCIFM3FI 609022 监控饲料期货指数 M+RM+C 1100
    CCIFM3FI 609023 监控油脂期货指数 Y+P+OI 1100
    CCCCI 610001 中金商品综合指数 all+AG+ZN 1000
    CCCCI 610002 中金金属综合指数 precious+metals 1000
  `),
}

/**
 * Baskets shared with the other family move in step, since only the base differs: GJS stays at 240
 * / 1000 = 0.24 of 606001.
 */
const houseIndices: Family = {
  market: 'DRAQ-I',
  type: 'COMMODITY.INDEX',
  kind: 'future',
  category: 309,
  members: membersOf(`
    COMMODITY.INDEX SPZH 商品综合指数 all 180
    NOBLE.METAL GJS 贵金属指数 precious 240
    COLOR.METAL YSJS 有色金属指数 metals 210
    BLACK.METAL HSJS 黑色金属指数 steel 150
    BUILDING.MATERIAL JC 建材指数 building 130
    PETROLEUM SY 石油指数 energy 160
    CHEMICAL HG 化工指数 chemicals 120
    AGRICULTURAL NCP 农产品指数 farm 140
    OILS YZYL 油脂油料指数 oils 170
    GRAIN GW 谷物指数 grain 150
    SOFT.GOODS RSP 软商品指数 soft 110
  `),
}

export const commodityIndexFamilies = [cciIndices, houseIndices]
