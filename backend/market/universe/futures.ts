/*
 * Makes drafts of futures from two sources. The table of Chinese varieties yields for each row a
 * main contract, an index and eight dated months, which share a type, a kind and a contract size.
 * The international boards yield one draft for each distinct contract, with a price from a second
 * table or, failing that, from the seed. Only the Chinese months depend on the date, so another
 * date brings other codes and expiries.
 */
import { globalNobleMetal, internationalFuture } from '@/dictionaries/codes/commodities'
import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { fraction, hashText } from '../random'
import type { Kind, KindName } from '../security'
import { readRows, type Draft } from './draft'

/**
 * The varieties of the Chinese exchanges: letters, exchange, type, name, price, size of a contract,
 * decimals and when it trades.
 */
const varieties = readRows(`
  IF CCFX FF.INDEX.HS300 沪深 4550 300 1 indexFuture
  IH CCFX FF.INDEX.SZ50 上证 2980 300 1 indexFuture
  IC CCFX FF.INDEX.ZZ500 中证 7150 200 1 indexFuture
  IM CCFX FF.INDEX.ZZ1000 中指 7280 200 1 indexFuture
  T CCFX FF.DEBT 十债 108.2 10000 3 treasuryFuture
  TF CCFX FF.DEBT 五债 105.9 10000 3 treasuryFuture
  TS CCFX FF.DEBT.TS 二债 102.4 20000 3 treasuryFuture
  CU XSGE FC.METAL 沪铜 78200 5 0 metalFuture
  AL XSGE FC.METAL 沪铝 20500 5 0 metalFuture
  ZN XSGE FC.METAL 沪锌 22800 5 0 metalFuture
  PB XSGE FC.METAL 沪铅 17000 5 0 metalFuture
  NI XSGE FC.NiSn 沪镍 121000 1 0 metalFuture
  SN XSGE FC.NiSn 沪锡 268000 1 0 metalFuture
  SS XSGE FC.NiSn 不锈钢 12800 5 0 metalFuture
  AU XSGE FC.GOLD 沪金 780.5 1000 2 preciousFuture
  AG XSGE FC.SILVER 沪银 9200 15 0 preciousFuture
  RB XSGE FC.REBAR 螺纹 3120 10 0 future
  WR XSGE FC.WIRE 线材 3400 10 0 dayFuture
  BU XSGE FC.PITCH 沥青 3350 10 0 future
  HC XSGE FC.COIL 热卷 3280 10 0 future
  RU XSGE FC.RUBBER 橡胶 15200 10 0 future
  SP XSGE FC.PULP 纸浆 5100 10 0 future
  FU XSGE FC.FUEL 燃油 2850 10 0 future
  SC XINE FC.OIL 原油 468.5 1000 1 preciousFuture
  LU XINE FC.LU 低硫燃油 3300 10 0 future
  NR XINE FC.NR 20号胶 12400 10 0 future
  BC XINE FC.BC 国际铜 69500 5 0 metalFuture
  M XDCE FC.BEAN 豆粕 3050 10 0 future
  Y XDCE FC.BOIL 豆油 8250 10 0 future
  A XDCE FC.BEAN 豆一 4050 10 0 future
  B XDCE FC.BEAN 豆二 3650 10 0 future
  C XDCE FC.CORN 玉米 2280 10 0 future
  P XDCE FC.PALM 棕榈 8900 10 0 future
  PP XDCE FC.PETR PP 6850 5 0 future
  V XDCE FC.PETR PVC 4850 5 0 future
  L XDCE FC.PETR 塑料 7050 5 0 future
  EG XDCE FC.EG 乙二醇 4250 10 0 future
  EB XDCE FC.PETR 苯乙烯 7300 5 0 future
  I XDCE FC.INRU 铁矿 782.5 100 1 future
  J XDCE FC.COKE 焦炭 1580 100 1 future
  JM XDCE FC.COAL 焦煤 1090 60 1 future
  CS XDCE FC.STARCH 淀粉 2620 10 0 future
  JD XDCE FC.EGG 鸡蛋 3250 10 0 dayFuture
  LH XDCE FC.LH 生猪 13800 16 0 dayFuture
  RR XDCE FC.RR 粳米 3380 10 0 future
  PG XDCE FC.PG LPG 4350 20 0 future
  FB XDCE FC.FB 纤板 1250 10 1 dayFuture
  BB XDCE FC.SLAB 胶板 128.5 500 2 dayFuture
  TA XZCE FC.PTA PTA 4700 5 0 future
  MA XZCE FC.MA 甲醇 2350 10 0 future
  FG XZCE FC.GLASS 玻璃 1180 20 0 future
  SR XZCE FC.SUGAR 白糖 5550 10 0 future
  CF XZCE FC.COTTON 棉花 13600 5 0 future
  RM XZCE FC.MEAL 菜粕 2480 10 0 future
  RS XZCE FC.RAPOIL 菜籽 5900 10 0 dayFuture
  OI XZCE FC.RAPOIL 菜油 9500 10 0 future
  AP XZCE FC.AP 苹果 8200 10 0 dayFuture
  SA XZCE FC.GLASS 纯碱 1320 20 0 future
  SF XZCE FC.METAL 硅铁 5600 5 0 dayFuture
  SM XZCE FC.METAL 锰硅 5850 5 0 dayFuture
  PF XZCE FC.PTA 短纤 6450 5 0 future
  ZC XZCE FC.STEAMCOAL 动力煤 801.4 100 1 future
  UR XZCE FC.UR 尿素 1720 20 0 dayFuture
  CJ XZCE FC.CJ 红枣 9300 5 0 dayFuture
  PK XZCE FC.AP 花生 8100 5 0 dayFuture
  CY XZCE FC.COTTON 棉纱 19800 5 0 future
  JR XZCE FC.RICE 粳稻 2900 20 0 dayFuture
  LR XZCE FC.RICE 晚稻 2800 20 0 dayFuture
  RI XZCE FC.RICE 早稻 2750 20 0 dayFuture
  PM XZCE FC.WHEAT 普麦 2650 50 0 dayFuture
  WH XZCE FC.WHEAT 强麦 2700 20 0 dayFuture
  SI XGFE FC.SI 工业硅 8900 5 0 dayFuture
  LC XGFE FC.LC 碳酸锂 78500 1 0 dayFuture
`)

/** One letter takes a 9 before the 888 of a continuous contract. */
const continuousCode = (letters: string, digits: string) =>
  letters.length === 1 ? `${letters}9${digits}` : letters + digits

/** The captions under which the fixed boards know the main contracts. */
const mainNames = new Map(
  globalNobleMetal.flatMap(({ commonIndex = [] }) =>
    commonIndex.map((security) => [
      `${security.prod_code}.${security.finance_mic}`,
      security.prod_name!,
    ]),
  ),
)

/** The months that are traded in a month: the next four, then every other one of a year. */
const monthsFrom = (date: number): { year: number; month: number }[] =>
  [1, 2, 3, 4, 6, 8, 10, 12].map((ahead) => {
    // Counts months from zero so that the division carries the year. For 20261225, one month ahead
    // gives 12, which is month 1 of year 27; twelve ahead gives 23, which is month 12 of the same
    // year. The current month is not listed.
    const month = (Math.floor(date / 100) % 100) - 1 + ahead
    return {
      year: (Math.floor(date / 10_000) + Math.floor(month / 12)) % 100,
      month: (month % 12) + 1,
    }
  })

/**
 * Kinds are named here by exclusion: a new kind counts as trading at night unless it is added to
 * this list.
 */
const isNight = (kind: KindName) => !['dayFuture', 'indexFuture', 'treasuryFuture'].includes(kind)

/**
 * The longer beginning has to be tested first, since index futures also start with "FF" and would
 * otherwise get 630.
 */
const categoryOf = (type: string) =>
  type.startsWith('FF.INDEX') ? 640 : type.startsWith('FF') ? 630 : 610

export function futureDrafts(seed: number, date: number): Draft[] {
  return varieties.flatMap(
    ([letters = '', market = '', type = '', name = '', price, size, decimals, kindName]) => {
      const kind = kindName as KindName
      // The table holds text, so size and decimals are converted here. They replace those of the
      // kind for every contract of the variety.
      const traits: Partial<Kind> = { multiplier: Number(size), decimals: Number(decimals) }
      const base = Number(price)
      const night = isNight(kind) ? SecurityFlag.NightTrading : 0n
      const common = { market, type, kind, category: categoryOf(type) }
      const suffix = gilCodeMap[market]?.marketCode ?? market
      // What is passed as rest replaces the defaults whole, without merging. That is why callers
      // spread traits again before adding a volume; otherwise the multiplier and decimals would be
      // lost.
      const future = (code: string, rest: Partial<Draft>): Draft => ({
        ...common,
        code,
        name: '',
        base,
        traits,
        marker: night,
        gilCode: `${code}.${suffix}`,
        ...rest,
      })
      const mainCode = continuousCode(letters, '888')
      // Each month is priced within 1.5 per cent of the variety: copper at 78200 with a draw of
      // 0.9 gets 79138.4. The second month carries the bulk of the trade with 400,000, while the
      // others fall from 60,000 for the first to 7,500 for the eighth. The expiry is set to the
      // 15th, such as 20270115 for month 2701.
      const months = monthsFrom(date).map(({ year, month }, index) => {
        const digits = `${year}${String(month).padStart(2, '0')}`
        // XZCE codes drop the first digit of the year, so January 2027 is TA701 there but CU2701
        // on XSGE. The name keeps all four digits on both.
        return future(letters + (market === 'XZCE' ? digits.slice(1) : digits), {
          name: name + digits,
          base: base * (1 + (fraction(seed, hashText(letters), index) - 0.5) * 0.03),
          traits: { ...traits, volume: index === 1 ? 400_000 : 60_000 / (1 + index) },
          expiry: 20_000_000 + year * 10_000 + month * 100 + 15,
        })
      })
      // The main contract has to repeat the night flag, because its own marker replaces the
      // default one. The index has no order book levels, and its volume is twice that of the main
      // contract. A single letter shows the longer code: M gives M9888 and M9999, CU gives CU888
      // and CU999.
      return [
        future(mainCode, {
          name: mainNames.get(`${mainCode}.${market}`) ?? `${name}主力合约`,
          marker: night | SecurityFlag.MainContract,
          traits: { ...traits, volume: 450_000 },
        }),
        future(continuousCode(letters, '999'), {
          name: `${name}指数`,
          traits: { ...traits, volume: 900_000, levels: 0 },
        }),
        ...months,
      ]
    },
  )
}

/**
 * Looked up by the letters cut from an international code. Some letters, such as SI, ZC and ZN,
 * also occur among the Chinese varieties, where they mean other goods at other prices.
 */
const worldPrices: Record<string, number> = {
  GC: 2650,
  SI: 31.2,
  HG: 4.15,
  CL: 69.5,
  BZ: 73.1,
  NG: 3.4,
  BRN: 73.1,
  PA: 940,
  PL: 945,
  AAD: 2200,
  AGD: 31,
  AHD: 2560,
  AUD: 2650,
  CAD: 9050,
  COD: 24300,
  NAD: 2350,
  NID: 15600,
  PBD: 2010,
  SND: 28900,
  ZSD: 3050,
  ES: 5980,
  NQ: 21500,
  YM: 43500,
  ZS: 985,
  ZC: 445,
  ZW: 548,
  ZL: 42.1,
  ZM: 292,
  ZN: 109.5,
  ZB: 116.2,
  SB: 20.4,
  KC: 322,
  CT: 69.1,
  CC: 11200,
}

/** The contracts on the boards of the international futures screens; their types bear their letters. */
export function worldFutureDrafts(seed: number): Draft[] {
  const listed = [...internationalFuture, ...globalNobleMetal].flatMap(
    ({ commonIndex = [] }) => commonIndex,
  )
  // The two boards may show the same contract. The first occurrence wins, and with it the name
  // from that board.
  const seen = new Set<string>()
  return listed.flatMap(({ prod_code, finance_mic, prod_name = '' }): Draft[] => {
    const key = `${prod_code}.${finance_mic}`
    // Codes ending in 888 are the form that futureDrafts gives to main contracts, so they are left
    // out here.
    if (seen.has(key) || prod_code.endsWith('888')) return []
    seen.add(key)
    // Letters end at the first dot if there is one; otherwise the last three characters are cut
    // off, so a code like CL000 would give CL.
    const letters = prod_code.includes('.') ? prod_code.split('.')[0]! : prod_code.slice(0, -3)
    // On XLME the type keeps two letters, so AHD becomes FC.AH.S, while GC elsewhere becomes
    // FC.GC. Letters without a known price get one between 50 and 950, 500 for a draw of 0.5. It
    // is drawn from the letters, so contracts of the same letters start at the same price.
    return [
      {
        code: prod_code,
        market: finance_mic,
        type: finance_mic === 'XLME' ? `FC.${letters.slice(0, 2)}.S` : `FC.${letters}`,
        name: prod_name,
        kind: 'worldFuture',
        base: worldPrices[letters] ?? 50 + fraction(seed, hashText(letters), 31) * 900,
        category: 610,
        marker: SecurityFlag.MainContract,
      },
    ]
  })
}
