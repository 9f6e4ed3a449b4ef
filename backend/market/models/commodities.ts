import { readRows } from '../universe/draft'
import { Lever } from './lever'
import type { Hours } from './pulse'
import { byName, type Series, type Walks } from './walk'

/**
 * A group, the deviation of its members' daily returns in per cent, and its members with their
 * prices. Names in small letters are priced in dollars, the letters of China's varieties in yuan.
 */
const groups = readRows(`
  precious 1.1 gold=2650 silver=31.2 platinum=945 palladium=940
  metals 1.2 copper=9050 aluminium=2560 zinc=3050 lead=2010 nickel=15600 tin=28900 cobalt=24300 alloy=2200 SS=12800
  steel 1.3 RB=3120 HC=3280 WR=3400 I=782.5 SF=5600 SM=5850 scrap=352 chineseCoil=478 rebar=572 americanCoil=705
  coal 1.7 J=1580 JM=1090 ZC=801.4 coal=110
  oil 1.8 crude=73.1 gasoil=680 heatingOil=2.24 gasoline=1.96 FU=2850 LU=3300 BU=3350 PG=4350
  gas 2.4 gas=3.4
  chemicals 1.1 PP=6850 V=4850 L=7050 EG=4250 EB=7300 TA=4700 MA=2350 PF=6450 UR=1720
  rubber 1.4 RU=15200 NR=12400
  glass 1.7 FG=1180 SA=1320
  oilseeds 1.1 M=3050 Y=8250 A=4050 B=3650 P=8900 RM=2480 RS=5900 OI=9500 PK=8100 soybeans=985 soyOil=42.1 soyMeal=292
  grain 1 C=2280 CS=2620 RR=3380 JR=2900 LR=2800 RI=2750 PM=2650 WH=2700 corn=445 wheat=548 oats=335 rice=14.1
  sugar 1.1 SR=5550 sugar=20.4
  cotton 1.1 CF=13600 CY=19800 cotton=69.1
  tropical 2.1 coffee=322 cocoa=11200 orangeJuice=495
  fruit 1.4 AP=8200 CJ=9300
  livestock 1.2 JD=3250 LH=13800
  ranches 1.2 hogs=84.2 cattle=190 feederCattle=260
  wood 1.1 SP=5100 FB=1250 BB=128.5
  newEnergy 1.8 SI=8900 LC=78500
`)

const table = new Map(
  groups.flatMap(([group = '', daily, ...members]) =>
    members.map((member) => {
      const [name = '', level] = member.split('=')
      return [name, { group, daily: Number(daily) / 100, level: Number(level) }] as const
    }),
  ),
)

/** The hours of the groups whose prices are made in China; some of them have no session at night. */
const madeInChina: Partial<Record<string, Hours>> = {
  steel: 'china',
  coal: 'china',
  chemicals: 'china',
  rubber: 'china',
  glass: 'china',
  grain: 'china',
  wood: 'china',
  fruit: 'chinaByDay',
  livestock: 'chinaByDay',
  newEnergy: 'chinaByDay',
}

/** How much of a commodity's variance is its group's: the correlation of two members. */
const groupShare = 0.66

export const gramsPerOunce = 31.1035

export interface Commodity {
  spot: Series
  lever: Lever
}

export type Commodities = (name: string) => Commodity

function rowOf(name: string) {
  const row = table.get(name)
  if (!row) throw new Error(`no commodity ${name}`)
  return row
}

/** Deviation of a day's return. */
export const commodityDeviation = (name: string) => rowOf(name).daily

export const createCommodities = (walks: Walks): Commodities =>
  byName((name) => {
    const { group, daily, level } = rowOf(name)
    const groupHours = madeInChina[group]
    const shared = walks(`group ${group}`, Math.sqrt(groupShare), 500, groupHours)
    const ownHours = /^[A-Z]/.test(name) ? (groupHours ?? 'china') : 'world'
    const own = walks(`commodity ${name}`, Math.sqrt(1 - groupShare), 500, ownHours)
    const lever = new Lever()
    return {
      lever,
      spot: (minute) => level * Math.exp(daily * (shared(minute) + own(minute)) + lever.at(minute)),
    }
  })
