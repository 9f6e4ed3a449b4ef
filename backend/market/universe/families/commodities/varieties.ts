import { words } from '@/dictionaries/words'
import { gramsPerOunce } from '../../../models/commodities'
import { createVariety, type Variety } from '../../../models/futures'
import { Lever } from '../../../models/lever'
import { wobble, type Series } from '../../../models/walk'
import { fraction, hash, hashText } from '../../../random'
import { readRows } from '../../draft'
import type { Ground } from '../../family'

/**
 * The varieties of the Chinese exchanges: letters, exchange, type, name, size of a contract, smallest
 * change of the price, when it trades, and its usual lots a day.
 */
export const varietyRows = readRows(`
  IF CCFX FF.INDEX.HS300 沪深 300 0.2 indexFuture 110000
  IH CCFX FF.INDEX.SZ50 上证 300 0.2 indexFuture 50000
  IC CCFX FF.INDEX.ZZ500 中证 200 0.2 indexFuture 110000
  IM CCFX FF.INDEX.ZZ1000 中指 200 0.2 indexFuture 220000
  T CCFX FF.DEBT 十债 10000 0.005 treasuryFuture 80000
  TF CCFX FF.DEBT 五债 10000 0.005 treasuryFuture 65000
  TS CCFX FF.DEBT.TS 二债 20000 0.002 treasuryFuture 40000
  CU XSGE FC.METAL 沪铜 5 10 metalFuture 210000
  AL XSGE FC.METAL 沪铝 5 5 metalFuture 260000
  ZN XSGE FC.METAL 沪锌 5 5 metalFuture 200000
  PB XSGE FC.METAL 沪铅 5 5 metalFuture 70000
  NI XSGE FC.NiSn 沪镍 1 10 metalFuture 220000
  SN XSGE FC.NiSn 沪锡 1 10 metalFuture 90000
  SS XSGE FC.NiSn 不锈钢 5 5 metalFuture 190000
  AU XSGE FC.GOLD 沪金 1000 0.02 preciousFuture 360000
  AG XSGE FC.SILVER 沪银 15 1 preciousFuture 900000
  RB XSGE FC.REBAR 螺纹 10 1 future 1900000
  WR XSGE FC.WIRE 线材 10 1 dayFuture 20
  BU XSGE FC.PITCH 沥青 10 1 future 260000
  HC XSGE FC.COIL 热卷 10 1 future 560000
  RU XSGE FC.RUBBER 橡胶 10 5 future 410000
  SP XSGE FC.PULP 纸浆 10 2 future 300000
  FU XSGE FC.FUEL 燃油 10 1 future 900000
  SC XINE FC.OIL 原油 1000 0.1 preciousFuture 160000
  LU XINE FC.LU 低硫燃油 10 1 future 120000
  NR XINE FC.NR 20号胶 10 5 future 120000
  BC XINE FC.BC 国际铜 5 10 metalFuture 15000
  M XDCE FC.BEAN 豆粕 10 1 future 1900000
  Y XDCE FC.BOIL 豆油 10 2 future 520000
  A XDCE FC.BEAN 豆一 10 1 future 190000
  B XDCE FC.BEAN 豆二 10 1 future 150000
  C XDCE FC.CORN 玉米 10 1 future 620000
  P XDCE FC.PALM 棕榈 10 2 future 900000
  PP XDCE FC.PETR PP 5 1 future 350000
  V XDCE FC.PETR PVC 5 1 future 800000
  L XDCE FC.PETR 塑料 5 1 future 340000
  EG XDCE FC.EG 乙二醇 10 1 future 260000
  EB XDCE FC.PETR 苯乙烯 5 1 future 400000
  I XDCE FC.INRU 铁矿 100 0.5 future 420000
  J XDCE FC.COKE 焦炭 100 0.5 future 26000
  JM XDCE FC.COAL 焦煤 60 0.5 future 900000
  CS XDCE FC.STARCH 淀粉 10 1 future 130000
  JD XDCE FC.EGG 鸡蛋 10 1 dayFuture 210000
  LH XDCE FC.LH 生猪 16 5 dayFuture 70000
  RR XDCE FC.RR 粳米 10 1 future 900
  PG XDCE FC.PG LPG 20 1 future 110000
  FB XDCE FC.FB 纤板 10 0.5 dayFuture 600
  BB XDCE FC.SLAB 胶板 500 0.05 dayFuture 4
  TA XZCE FC.PTA PTA 5 2 future 1000000
  MA XZCE FC.MA 甲醇 10 1 future 900000
  FG XZCE FC.GLASS 玻璃 20 1 future 1600000
  SR XZCE FC.SUGAR 白糖 10 1 future 310000
  CF XZCE FC.COTTON 棉花 5 5 future 300000
  RM XZCE FC.MEAL 菜粕 10 1 future 700000
  RS XZCE FC.RAPOIL 菜籽 10 1 dayFuture 40
  OI XZCE FC.RAPOIL 菜油 10 1 future 350000
  AP XZCE FC.AP 苹果 10 1 dayFuture 120000
  SA XZCE FC.GLASS 纯碱 20 1 future 1700000
  SF XZCE FC.METAL 硅铁 5 2 dayFuture 200000
  SM XZCE FC.METAL 锰硅 5 2 dayFuture 210000
  PF XZCE FC.PTA 短纤 5 2 future 200000
  ZC XZCE FC.STEAMCOAL 动力煤 100 0.2 future 10
  UR XZCE FC.UR 尿素 20 1 dayFuture 250000
  CJ XZCE FC.CJ 红枣 5 5 dayFuture 70000
  PK XZCE FC.AP 花生 5 2 dayFuture 80000
  CY XZCE FC.COTTON 棉纱 5 5 future 8000
  JR XZCE FC.RICE 粳稻 20 1 dayFuture 6
  LR XZCE FC.RICE 晚稻 20 1 dayFuture 5
  RI XZCE FC.RICE 早稻 20 1 dayFuture 5
  PM XZCE FC.WHEAT 普麦 50 1 dayFuture 4
  WH XZCE FC.WHEAT 强麦 20 1 dayFuture 6
  SI XGFE FC.SI 工业硅 5 5 dayFuture 400000
  LC XGFE FC.LC 碳酸锂 1 20 dayFuture 600000
`)

/** The goods that options are written on. */
export const haveOptions = new Set(words('CU AL AU AG RU SC M I C SR CF TA SI LC'))

const indices: Record<string, string> = {
  IF: '000300.XSHG',
  IH: '000016.XSHG',
  IC: '000905.XSHG',
  IM: '000852.XSHG',
}

/** Years left to the treasury that is cheapest to deliver. */
const treasuries: Record<string, number> = { T: 7, TF: 4.5, TS: 1.8 }

const withTax = 1.13

/** What has a world price: its commodity, and what turns its dollars into the variety's unit. */
const imported: Record<string, [commodity: string, factor: number]> = {
  CU: ['copper', withTax],
  BC: ['copper', 1],
  AL: ['aluminium', withTax],
  ZN: ['zinc', withTax],
  PB: ['lead', withTax],
  NI: ['nickel', withTax],
  SN: ['tin', withTax],
  AU: ['gold', 1 / gramsPerOunce],
  AG: ['silver', (1000 / gramsPerOunce) * withTax],
  SC: ['crude', 1],
}

export const commodityOf = (letters: string) => imported[letters]?.[0] ?? letters

/** The price of a bond that pays its coupon once a year, at a yield; both in per cent. */
export function notionalPrice(coupon: number, years: number, rate: number): number {
  const discount = (1 + rate / 100) ** -years
  return 100 * discount + (rate ? (coupon * (1 - discount)) / (rate / 100) : coupon * years)
}

/** What a year of waiting adds to a commodity's price, alike on every exchange. */
export function carryOf(commodity: string, { seed, walks }: Ground): Series {
  const isMoney = commodity === 'gold' || commodity === 'silver'
  const usual = isMoney ? 0.02 : fraction(seed, hashText(commodity), 31) * 0.07 - 0.025
  const walk = walks(`carry ${commodity}`, isMoney ? 0.0004 : 0.003, 60)
  return (minute) => usual + walk(minute)
}

function financial(letters: string, { seed, walks, curves, priceOf }: Ground) {
  const mood = walks(`carry ${letters}`, 0.2, 30)
  const carry = (minute: number) => 0.004 * Math.tanh(mood(minute)) - 0.004
  const years = treasuries[letters]
  if (years) {
    const bond: Series = (minute) =>
      notionalPrice(3, years, curves.yieldOf('treasury', years, minute))
    return { variety: createVariety(letters, bond, carry), lever: curves.of('CNY').lever }
  }
  // An index walks by itself, so a price set on its future only opens the basis.
  const [index, lever] = [priceOf(indices[letters]!), new Lever()]
  // Buyers and sellers of the future push it a point or two off the index, for some minutes.
  const own = hash(seed, hashText(letters))
  const pressure = (minute: number) =>
    0.0002 * wobble(own, minute, 37) + 0.0001 * wobble(own, minute, 3)
  const spot = (minute: number) => index(minute) * (1 + lever.at(minute) + pressure(minute))
  return {
    variety: createVariety(letters, spot, carry),
    lever,
  }
}

/** A variety's contracts, and the lever that moves all of them. */
export function varietyOf(letters: string, ground: Ground): { variety: Variety; lever: Lever } {
  if (letters in indices || letters in treasuries) return financial(letters, ground)
  const commodity = commodityOf(letters)
  const { spot, lever } = ground.commodities(commodity)
  const carry = carryOf(commodity, ground)
  const factor = imported[letters]?.[1]
  if (!factor) return { variety: createVariety(letters, spot, carry), lever }
  const yuan = ground.currencies.spot('USDCNY')
  const premium = ground.walks(`premium ${letters}`, 0.0008, 10)
  const inYuan = (minute: number) => spot(minute) * yuan(minute) * factor * (1 + premium(minute))
  return { variety: createVariety(letters, inYuan, carry), lever }
}
