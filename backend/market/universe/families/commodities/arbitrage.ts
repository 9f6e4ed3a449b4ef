import { gramsPerOunce } from '../../../models/commodities'
import { listingOf } from '../../../models/futures'
import { lastDayOfFuture } from '../../../models/lastDays'
import { dateOfDay, dayOfDate } from '../../../time/calendar'
import { monthDigits, monthOfDate } from '../../../time/months'
import { readRows } from '../../draft'
import type { Family, Ground, Member } from '../../family'
import { mainKey, monthKey } from './futures'

type Join = (first: number, second: number, minute: number) => number

const difference: Join = (first, second) => first - second
const ratio: Join = (first, second) => first / second

/** A gap and its parity are of one type, and terminals know decimals by type. */
const abroadDecimals = 3

/** A series of two futures. It trades while the second one does, and names both as its underlying. */
function series(ground: Ground, member: Member, legs: [string, string], join: Join): Member {
  const [first, second] = legs.map((key) => ground.find(key)!)
  const { rule, decimals, tick } = second!.kind
  return {
    ...member,
    underlying: legs.join(),
    listed: Math.max(first!.listed, second!.listed),
    traits: {
      rule,
      decimals: join === difference ? decimals : join === ratio ? 4 : abroadDecimals,
      // A difference changes with either leg, so by the smaller step.
      tick: join === difference ? Math.min(first!.kind.tick, tick) : 0,
    },
    pricing() {
      const [long, short] = legs.map(ground.priceOf)
      return { price: (minute) => join(long!(minute), short!(minute), minute) }
    },
  }
}

const arbitrage = { type: '', kind: 'spread', category: 650 } as const

/** Type, variety, its name, and the places of the two legs among the months that are the main one in their turn. */
const calendarRows = readRows(`
  RBCC RB 螺纹钢 1 2
  HCCC HC 热卷 1 2
  RUCC RU 橡胶 1 2
  FUCC FU 燃油 1 2
  BUCC BU 沥青 0 1
  M_IFCC IF 沪深 0 1
  M_IHCC IH 上证 0 1
  M_ICCC IC 中证 0 1
  S_IFCC IF 沪深 2 3
  S_IHCC IH 上证 2 3
  S_ICCC IC 中证 2 3
`)

/** The months that have stood at two places in their turn. Each pair stays until its near month ends, behind its place. */
function pairsOf(letters: string, [first = 0, second = 0]: number[], today: number) {
  const pairs = new Map<number, number>()
  const now = monthOfDate(dateOfDay(today))
  // All months move up when one has ended.
  for (let ended = now - 12; ended <= now + 1; ended++) {
    const { cycle } = listingOf(letters, Math.min(today, lastDayOfFuture(letters, ended) + 1))
    const [near, far] = [cycle[first], cycle[second]]
    // Between an end and the new month, the last place may be empty.
    if (near && far && lastDayOfFuture(letters, near.month) >= today)
      pairs.set(near.month, far.month)
  }
  return [...pairs]
}

const calendar: Family = {
  ...arbitrage,
  market: 'TQRM-SPD',
  changes: 'byTradingDay',
  members: (ground) =>
    calendarRows.flatMap(([type, letters = '', name, ...places]) =>
      pairsOf(letters, places.map(Number), dayOfDate(ground.date)).map(([near, far]) => {
        const months = `${monthDigits(near)}-${monthDigits(far)}`
        const expiry = dateOfDay(lastDayOfFuture(letters, near))
        const member = { type, code: letters + months, name: name + months, expiry }
        return series(ground, member, [monthKey(letters, near), monthKey(letters, far)], difference)
      }),
    ),
}

/** Type, the contract abroad, the variety at home, name, and its units in one of those abroad. */
const abroadRows = readRows(`
  CAD_CUCC CAD.3M.S.XLME CU 铜 1
  ZSD_ZNCC ZSD.3M.S.XLME ZN 锌 1
  NID_NICC NID.3M.S.XLME NI 镍 1
  GC_AUCC GC001.XCEC AU 黄金 ${gramsPerOunce}
  SI_AGCC SI001.XCEC AG 白银 ${gramsPerOunce / 1000}
  CL_SCCC CL001.XNYM SC WTI原油 1
  BRN_SCCC BRN001.ICEE SC 布伦特原油 1
`)

const abroad: Family = {
  ...arbitrage,
  market: 'TQRM-DIS',
  members: (ground) =>
    abroadRows.flatMap(([type = '', foreign = '', letters = '', name, units]) => {
      const legs: [string, string] = [foreign, mainKey(letters)]
      const yuan = ground.currencies.spot('USDCNY')
      const code = type.replace(/CC$/, '')
      const gap: Join = (there, here, minute) => here - (there * yuan(minute)) / Number(units)
      const parity: Join = (there, here) => (here * Number(units)) / there
      return [
        series(ground, { type, code: `${code}-D`, name: `${name}内外价差` }, legs, gap),
        series(ground, { type, code: `${code}-R`, name: `${name}内外比价` }, legs, parity),
      ]
    }),
}

/** Type, the two varieties, name; one that ends in 比 is a ratio. */
const crossRows = readRows(`
  HC_RBCC HC RB 卷螺差
  RB_ICC RB I 螺矿比
  J_JMCC J JM 焦炭焦煤比
  J_ICC J I 焦炭铁矿比
  Y_PCC Y P 豆棕价差
  Y_MCC Y M 豆油豆粕比
  M_RMCC M RM 豆菜粕价差
  OI_RMCC OI RM 菜油菜粕比
  CS_CCC CS C 淀粉玉米价差
  PP_LCC PP L PP塑料价差
  TA_EGCC TA EG PTA乙二醇价差
  FG_SACC FG SA 玻璃纯碱价差
  T_TF T TF 十债五债价差
`)

const crossVariety: Family = {
  ...arbitrage,
  market: 'TQRM-IPS',
  members: (ground) =>
    crossRows.map(([type, first = '', second = '', name = '']) => {
      const member = { type, code: `${first}-${second}`, name }
      const join = name.endsWith('比') ? ratio : difference
      return series(ground, member, [mainKey(first), mainKey(second)], join)
    }),
}

export const arbitrageFamilies = [calendar, abroad, crossVariety]
