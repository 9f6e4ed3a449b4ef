import { shownPrice } from '../market'
import { DAY } from '../market/models/walk'
import { fraction, hashText } from '../market/random'
import type { Security } from '../market/security'
import { dayOfDate } from '../market/time/calendar'
import { dateOfIndex } from '../market/time/rules'
import { readRows } from '../market/universe/draft'
import { mainKey } from '../market/universe/families/commodities/futures'
import { industries } from '../market/universe/sectors'
import { round } from '../quote/numbers'
import type { QuoteSource } from '../quote/source'

/** The industries that make or use commodities: each variety with the name of its goods. */
const goodsOfIndustry = new Map(
  readRows(`
    有色金属 CU电解铜 BC保税铜 AL铝锭 ZN锌锭 PB铅锭 NI电解镍 SN锡锭 AU黄金 AG白银
    钢铁 RB螺纹钢 WR线材 HC热轧卷板 SS不锈钢 I铁矿石 SF硅铁 SM锰硅
    煤炭 J焦炭 JM焦煤 ZC动力煤
    石油石化 SC原油 FU燃料油 LU低硫燃料油 BU石油沥青 PG液化石油气
    基础化工 PP聚丙烯 V聚氯乙烯 L聚乙烯 EG乙二醇 EB苯乙烯 TA精对苯二甲酸 MA甲醇 SA纯碱 UR尿素
    汽车 RU天然橡胶 NR20号胶
    电力设备 SI工业硅 LC碳酸锂
    建筑材料 FG浮法玻璃
    轻工制造 SP漂针浆 FB纤维板 BB胶合板
    纺织服饰 CF棉花 CY棉纱 PF涤纶短纤
    食品饮料 SR白糖 Y豆油 P棕榈油 OI菜籽油 CS玉米淀粉 AP苹果 CJ红枣 PK花生
    农林牧渔 M豆粕 A国产大豆 B进口大豆 C玉米 RM菜粕 RS油菜籽 JD鸡蛋 LH生猪 RR粳米 JR粳稻 LR晚籼稻 RI早籼稻 PM普麦 WH强麦
  `).map(([industry, ...goods]) => [
    industry,
    goods.map((one) => /([A-Z]+)(.+)/.exec(one)!.slice(1) as [letters: string, name: string]),
  ]),
)

const metalOf = (name: string) => /[铜铝锌锡镍]/.exec(name)?.[0]

/** A company deals in the metal that it is named after, in one of its industry's goods, and in some of the others. */
function goodsOf({ industry, seed, name }: Security) {
  const metal = metalOf(name)
  return (goodsOfIndustry.get(industries[industry]) ?? []).filter(
    ([letters, goods], index, all) =>
      (metal && metal === metalOf(goods)) ||
      index === seed % all.length ||
      fraction(seed, hashText(letters)) < 0.2,
  )
}

/** The A shares that deal in what a contract is written on. */
export function sharesOfContract({ market }: QuoteSource, { code }: Security): Security[] {
  const variety = /^[A-Z]+/.exec(code)?.[0]
  return market.universe.all.filter(
    (share) => share.region >= 0 && goodsOf(share).some(([letters]) => letters === variety),
  )
}

/** The goods of a company, each beside its main contract. */
export const goodsOfShare = ({ market }: QuoteSource, share: Security) =>
  goodsOf(share).map(([letters, name]) => {
    const future = market.universe.find(mainKey(letters))!
    const { decimals } = future.kind
    const spotAt = (minute: number) => round(future.pricing!().spot!(minute), decimals)
    const spot = spotAt(Math.floor(market.clock.now() / 60_000))
    const dayBefore = dayOfDate(dateOfIndex(future, market.moment(future).dayIndex - 1))
    return {
      Commodity: name,
      CurrentPrice: spot,
      ChangePCT: round(spot / spotAt(dayBefore * DAY + 15 * 60) - 1),
      ContractName: future.name,
      Basis: round(spot - shownPrice(market.quote(future)), decimals),
      prod_code: future.code,
      finance_mic: future.market,
      hq_type_code: future.type,
      prod_name: future.name,
    }
  })
