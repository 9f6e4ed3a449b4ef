import { createOption } from '../../../models/options'
import { DAY, type Series } from '../../../models/walk'
import { readRows, splitCode } from '../../draft'
import type { Family, Ground, Member } from '../../family'
import { inSteps } from '../../overseas'

/** What Hong Kong and New York list beside shares: funds, warrants, and bull and bear contracts. */

/** Key, type, name, its usual price, and what it follows. One that follows nothing walks by itself. */
const funds = readRows(`
  02801.XHKG-M TR.ETF 恒生指数ETF 26 HSI.XHKG-I
  02829.XHKG-M TR.ETF 恒生国企ETF 92 HZ5014.XHKG-I
  03011.XHKG-M TR.ETF 恒生中资ETF 43 HZ5015.XHKG-I
  03021.XHKG-M TR.ETF 恒生金融ETF 18 HZ5101.XHKG-I
  03031.XHKG-M TR.ETF 恒生地产ETF 9.6 HZ5103.XHKG-I
  03041.XHKG-M TR.ETF 香港红利ETF 24 H11140.XHKG-I
  03051.XHKG-M TR.ETF 内地消费ETF 12 H11143.XHKG-I
  03061.XHKG-M TR.ETF 恒生小型股ETF 7.8 HZ5308.XHKG-I
  03401.XHKG-M TR.REIT 港湾房产信托 34
  03403.XHKG-M TR.REIT 九龙商业信托 4.2
  03405.XHKG-M TR.REIT 湾区物流信托 2.9
  03407.XHKG-M TR.REIT 维港酒店信托 1.8
  03501.XHKG-M TR 港岛电讯信托-SS 9.7
  03503.XHKG-M TR 新界电力信托-SS 5.3
  SPYX.XASE EUF 标普500指数ETF 598 SPX.GL-AMER
  SPLX.XNYS EUF 标普500核心ETF 70 SPX.GL-AMER
  DIAX.XNYS EUF 道琼斯指数ETF 438 DJI.GL-AMER
  QQQX.XNAS EUF 纳斯达克100ETF 521 NDX.GL-AMER
  ONEX.XNAS EUF 纳斯达克综指ETF 77 IXIC.GL-AMER
  EWCX.XASE EUF 加拿大指数ETF 41 GSPTSE.GL-GSPTSE
  EWZX.XASE EUF 巴西指数ETF 24 IBOV.GL-SAPI
  EWWX.XASE EUF 墨西哥指数ETF 49 MXX.GL-LEUM
`)

function fund([key = '', type, name = '', usual, follows]: string[], ground: Ground): Member {
  const { code, market } = splitCode(key)
  const base = Number(usual)
  const kind = market === 'XHKG-M' ? 'hongKong' : 'america'
  const member: Member = {
    code,
    market,
    type,
    name,
    kind,
    traits: { ...(kind === 'hongKong' && inSteps), volume: 2e8 / base, silence: 0 },
  }
  if (!follows) return { ...member, base }
  const pricing = () => {
    const [level, divisor] = [ground.priceOf(follows), ground.find(follows)!.base / base]
    return { price: (minute: number) => level(minute) / divisor }
  }
  return { ...member, pricing }
}

/** The strike lies `away` from the usual price of the underlying. */
interface Terms {
  on: string
  isCall: boolean
  away: number
}

const LEAST_PRICE = 0.01

const WEEK = 7 * DAY
/** Nobody trades as a Sunday begins: the closes before it tell its price. */
const FIRST_SUNDAY = 3 * DAY

/**
 * A price beside its usual one, which follows it by and by: each week leads to where the price stood as that began. So
 * strikes are never far away, and no past price depends on when it is asked for.
 */
function besideUsual(price: Series): Series {
  let [from, usual, rise] = [NaN, 0, 0]
  return (minute) => {
    if (!(minute >= from && minute < from + WEEK)) {
      from = minute - ((minute - FIRST_SUNDAY) % WEEK)
      usual = price(from - WEEK)
      rise = (price(from) - usual) / WEEK
    }
    return price(minute) / (usual + rise * (minute - from))
  }
}

/** What a unit of the underlying is worth to the holder, where its usual price is 1. */
type Payoff = (terms: Terms, underlying: Series, ground: Ground) => Series

const warrant: Payoff = ({ on, isCall, away }, underlying, ground) =>
  createOption({
    strike: 1 + away,
    isCall,
    expiry: { years: 0.5 },
    underlying,
    isOnFuture: false,
    surface: ground.surfaces(on),
    curve: ground.curves.of('USD'),
  }).price

/** Point for point. None is ever called back: at its strike it rests at the least price. */
const callable: Payoff =
  ({ isCall, away }, underlying) =>
  (minute) =>
    (underlying(minute) - 1 - away) * (isCall ? 1 : -1)

/** So many make one unit of the underlying that a hundredth of its price comes to `worth`. */
const pricingOf = (terms: Terms, payoff: Payoff, worth: number, ground: Ground) => () => {
  const value = payoff(terms, besideUsual(ground.priceOf(terms.on)), ground)
  return { price: (minute: number) => Math.max(LEAST_PRICE, value(minute) * 100 * worth) }
}

const underlyings = readRows(`
  HSI.XHKG-I 恒指
  00700.XHKG-M 腾讯
  09988.XHKG-M 阿里
  00005.XHKG-M 汇丰
  00388.XHKG-M 港交
  00941.XHKG-M 中移
`)

/** Type, the end of its name, whether it gains from a rise, and its strike's distance. */
const makes: [type: string, ending: string, isCall: boolean, away: number][] = [
  ['RW.DW.CALL', '海通购A', true, 0.04],
  ['RW.DW.CALL', '中银购B', true, -0.03],
  ['RW.DW.PUT', '海通沽A', false, -0.02],
  ['RW.CBBC.CALL', '海通牛A', true, -0.2],
  ['RW.CBBC.CALL', '中银牛B', true, -0.3],
  ['RW.CBBC.PUT', '海通熊A', false, 0.2],
  ['RW.CBBC.PUT', '中银熊B', false, 0.3],
]

const contractTraits = { ...inSteps, lot: 10_000, volume: 4e8, silence: 0 }

const hongKongContracts = (ground: Ground) =>
  underlyings.flatMap(([on = '', name], row) =>
    makes.map(([type, ending, isCall, away], index): Member => {
      const isCallable = type.includes('CBBC')
      const code = String((isCallable ? 53_001 : 21_001) + row * 10 + index)
      const terms = { on, isCall, away }
      const pricing = pricingOf(terms, isCallable ? callable : warrant, 0.02, ground)
      return { code, type, name: `${name}${ending}`, traits: contractTraits, pricing }
    }),
  )

const americanWarrants = (ground: Ground) =>
  ground.all
    .filter(({ kind, type }) => type === 'ES' && kind.rule === 'america')
    .slice(-12)
    .map(({ code, market, name }): Member => ({
      code: `${code}W`,
      market,
      type: 'R',
      name: `${name} Wt`,
      kind: 'america',
      traits: { volume: 2e5, deals: 0.3 },
      pricing: pricingOf(
        { on: `${code}.${market}`, isCall: true, away: -0.05 },
        warrant,
        0.3,
        ground,
      ),
    }))

export const overseasProducts: Family = {
  market: 'XHKG-M',
  type: 'TR',
  kind: 'hongKong',
  category: 105,
  members: (ground) => [
    ...funds.map((row) => fund(row, ground)),
    ...hongKongContracts(ground),
    ...americanWarrants(ground),
  ],
}
