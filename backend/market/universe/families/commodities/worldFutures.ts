/*
 * Turns the listed codes of international futures and noble metals into the members of one family.
 * Compact texts are parsed at load into maps keyed by a contract's letters, and membersOf looks up
 * each listed code there for its source, decimals, tick, size and volume. A source joins a
 * contract to a model (commodity, currency forward, index or yield curve) and is called when
 * pricing() is, giving a price as a function of the minute. A newly listed contract therefore
 * needs its letters in these texts first.
 */
import { globalNobleMetal, internationalFuture } from '@/dictionaries/codes/commodities'
import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { words } from '@/dictionaries/words'
import { gramsPerOunce } from '../../../models/commodities'
import type { Family, Ground, Member, Pricing } from '../../family'
import { carryOf, notionalPrice } from './varieties'

/**
 * Turns copper by the ton into copper by the pound for HG and QC: 11,023.1 a ton becomes 5 a
 * pound.
 */
const poundsPerTon = 2204.62

/**
 * The factor is the number after the star in the table below, or 1; the two sources built on yield
 * curves take it as a term in years instead. The last argument is the time to delivery.
 */
type Source = (name: string, factor: number, ground: Ground, years: number) => Pricing

const commodity: Source = (name, factor, ground, years) => {
  const { spot, lever } = ground.commodities(name)
  const carry = carryOf(name, ground)
  // The carry grows in a straight line with the time to delivery: at 0.04 a year and 0.25 years
  // the price is 1 percent above spot, and at 0 years it is spot itself.
  return { lever, price: (minute) => spot(minute) * factor * (1 + carry(minute) * years) }
}

/** How a contract follows from the models, and the contracts of each way as "letters=name*factor". */
const sources: [Source, string][] = [
  [
    commodity,
    `GC=gold MGC=gold QO=gold YG=gold AUD=gold SGU=gold SI=silver QI=silver YI=silver AGD=silver
     PA=palladium PL=platinum CAD=copper HG=copper*${1 / poundsPerTon} QC=copper*${1 / poundsPerTon}
     AHD=aluminium ALI=aluminium AAD=alloy NAD=alloy*1.06 ZSD=zinc ZNC=zinc NID=nickel PBD=lead
     SND=tin COD=cobalt BRN=crude BZ=crude CL=crude*0.95 WBS=crude*0.95 QM=crude*0.95 G=gasoil
     HO=heatingOil UHO=heatingOil RB=gasoline UHU=gasoline NG=gas QG=gas ATW=coal AFR=coal*0.94
     ZS=soybeans XK=soybeans ZM=soyMeal ZL=soyOil ZC=corn XC=corn ZW=wheat XW=wheat KE=wheat*1.02
     ZO=oats ZR=rice SB=sugar W=sugar*25.5 CT=cotton KC=coffee RC=coffee*15.6 CC=cocoa C=cocoa*0.8
     OJ=orangeJuice HE=hogs LE=cattle GF=feederCattle`,
  ],
  [
    (name, _, ground, years) => {
      // The table's factor is ignored here, since dividing by the grams of an ounce takes its
      // place. Carry is added to the dollar price before the yuan rate of the same minute
      // multiplies it.
      const { price, lever } = commodity(name, 1 / gramsPerOunce, ground, years)
      const yuan = ground.currencies.spot('USDCNH')
      return { lever, price: (minute) => price(minute) * yuan(minute) }
    },
    'SGC=gold',
  ],
  [
    (name, factor, { currencies }, years) => {
      // The rate is dollars for one unit of the currency, so the yen needs its factor of 100:
      // 0.0065 becomes 0.65, which four decimals can show.
      const forward = currencies.forward(`${name}USD`, years)
      return { lever: currencies.leverOf(name), price: (minute) => forward(minute) * factor }
    },
    '6A=AUD 6B=GBP 6C=CAD 6E=EUR 6J=JPY*100 6M=MXN 6N=NZD 6S=CHF',
  ],
  [
    (name, factor, { awakeOf, walks }) => {
      const index = awakeOf(name)
      // The walk is named after the index and not the contract, so ES and MES ask for the same
      // basis.
      const basis = walks(`basis ${name}`, 0.3, 1)
      // The tanh keeps the basis within 0.8 percent either way: with an index at 6000 and a factor
      // of 1, the price stays between 5952 and 6048.
      return { price: (minute) => index(minute) * factor * (1 + 0.008 * Math.tanh(basis(minute))) }
    },
    `ES=SPX.GL-AMER MES=SPX.GL-AMER EMD=SPX.GL-AMER*0.53 RTY=SPX.GL-AMER*0.38 M2K=SPX.GL-AMER*0.38
     NQ=NDX.GL-AMER MNQ=NDX.GL-AMER YM=DJI.GL-AMER MYM=DJI.GL-AMER NIY=N225.GL-N225 NKD=N225.GL-N225`,
  ],
  [
    (name, years, { curves }) => ({
      lever: curves.of(name).lever,
      // The number after the star arrives here as the term: ZN=USD*7 reads the dollar curve at
      // seven years. The time to delivery is not used.
      price: (minute) => notionalPrice(6, years, curves.of(name).at(years, minute)),
    }),
    'ZT=USD*2 ZF=USD*4.5 ZN=USD*7 TN=USD*9.5 ZB=USD*16 UB=USD*25',
  ],
  [
    (name, years, { curves }) => ({
      lever: curves.of(name).lever,
      // Quoted as 100 less the rate, so the price falls when the rate rises: 3.75 percent gives
      // 96.25.
      price: (minute) => 100 - curves.of(name).at(years, minute),
    }),
    'ZQ=USD*0.08 SR1=USD*0.1 SR3=USD*0.25 GE=USD*0.3 SON=GBP*0.25 MPC=GBP*0.12',
  ],
]

const contracts = new Map(
  sources.flatMap(([source, text]) =>
    words(text).map((word) => {
      // "QM=crude*0.95" splits into QM, crude and 0.95, while "GC=gold" has no third part and
      // keeps the factor 1. Names such as SPX.GL-AMER stay whole, as they hold neither sign.
      const [letters = '', name = '', factor = '1'] = word.split(/[=*]/)
      return [letters, { source, name, factor: Number(factor) }] as const
    }),
  ),
)

/** Reads "value=letters,letters". */
function valuesOf(text: string) {
  // The value comes first and the letters after it: "400=HE,LE" gives both HE and LE the value
  // 400.
  const rows = words(text).map((word) => word.split(/[=,]/))
  return new Map(
    rows.flatMap(([value, ...contracts]) =>
      contracts.map((letters) => [letters, Number(value)] as const),
    ),
  )
}

/**
 * The first pattern that matches wins, so 6M must stand before the wider "6." to get five decimals
 * and not four. The anchors keep ZNC from matching as ZN. Letters that match nothing get two
 * decimals in membersOf.
 */
const decimals: [RegExp, number][] = [
  [/^6M$/, 5],
  [/^(6.|HG|QC|HO|UHO|RB|UHU)$/, 4],
  [/^(SI|QI|YI|AGD|NG|QG|ZR|Z[TFNBQ]|TN|UB|SR.|GE|SON|MPC)$/, 3],
]

/** The smallest change of a price, as "change=letters,letters"; elsewhere it is one of the last decimal. */
const ticks = valuesOf(`
  0.05=KC,ATW 0.1=GC,MGC,YG,SGU,PL,PA,ZM,W,RTY,M2K,EMD 0.25=ES,MES,NQ,MNQ,QO,ALI,ZS,ZC,ZW,KE,ZO,XK,XC,XW,G
  0.0005=HG 0.005=SI,ZR 0.5=CAD,AHD,AAD,NAD,ZSD,PBD,NID,SND,COD 1=YM,MYM,CC,C,RC 5=NIY,NKD
`)

/** What a point of the price is worth in one contract, as "worth=letters,letters". */
const multipliers = valuesOf(`
    0.5=MYM 1=COD 2=MNQ 5=MES,M2K,YM,NKD,SND 6=NID 10=MGC,XK,XC,XW,CC,C,RC,SCD,HCD,SRD,HUD 20=NQ,AAD,NAD
    25=CAD,AHD,ALI,ZSD,ZNC,PBD 32=YG,SGU 50=ES,RTY,QO,PL,ZS,ZC,ZW,KE,ZO,W 100=GC,AUD,PA,EMD,ZM,G
    150=OJ 375=KC 400=HE,LE 500=QM,NIY,CT,GF 600=ZL 1000=SGC,YI,BRN,BZ,CL,WBS,ATW,AFR,ZF,ZN,TN,ZB,UB
    1120=SB 2000=ZT,ZR 2500=QI,QG,SR3,GE,SON,MPC 4167=ZQ,SR1 5000=SI,AGD 10000=NG 12500=QC 25000=HG
    42000=HO,UHO,RB,UHU 62500=6B 100000=6A,6C,6N 125000=6E,6J,6S 500000=6M
`)

/** Thousands of contracts that usually trade in a day, as "thousands=letters,letters". */
const volumes = valuesOf(`
  1500=ES,ZN 1300=MES,MNQ 1400=ZF 900=ZT,SR3 600=NQ,TN 400=ZB,UB 350=CL,BRN 300=ZQ 250=NG,ZC 200=GC,RTY,ZS,6E
  150=M2K,MYM,YM,6J 130=ZM,ZL,SB,G 110=CAD,AHD,ZW,6B 100=SON,BZ,HO,UHO,RB,UHU,6A,6C 80=MGC,HG,SI,ZSD,WBS 60=NID,KE
  50=6M,6S,6N 40=LE,HE 30=AUD,AGD,PBD,KC,CC,C,CT,SR1 20=PL,RC,NKD,QM,MPC 15=GF,NIY,W 12=SND,SGC,PA,ATW 8=EMD,QG,XC,XK,XW,OJ
  5=ALI,AFR,QO,QC,QI,YI,YG,SGU,ZNC,GE,ZO,ZR,AAD,NAD,COD 2=SCD,HCD,SRD,HUD
`)

/** A deal at every moment of such a long day makes this many lots, and one in each minute this many. */
const [BUSY, STEADY] = [25_000, 2500]

/** The size of a contract, and how it trades: as its variety's main one or a part of that. */
export function tradeIn(letters: string, share = 1) {
  // The letters need an entry in both volumes and multipliers. Rounding up leaves even a tiny
  // share with one contract a day.
  const volume = Math.ceil(volumes.get(letters)! * 1000 * share)
  // From 25,000 lots on, deals is 0. Below that it is the chance of a deal in a minute, capped at
  // 1: 5000 lots give 1, and 200 lots give 0.08.
  const deals = volume < BUSY ? Math.min(1, volume / STEADY) : 0
  return { multiplier: multipliers.get(letters)!, volume, deals }
}

/** Years until delivery: London's cash and three months, elsewhere the main contract. */
const termOf = (code: string) => (code.includes('.C.') ? 0 : code.includes('.3M.') ? 0.25 : 0.15)

const listed = [...internationalFuture, ...globalNobleMetal].flatMap(
  ({ commonIndex = [] }) => commonIndex,
)

export const isWorldFuture = (code: string) => listed.some(({ prod_code }) => prod_code === code)

function membersOf(ground: Ground): Member[] {
  const seen = new Set<string>()
  return listed.flatMap(({ prod_code: code, finance_mic: market, prod_name = '' }): Member[] => {
    // The two dictionaries may repeat a code; its first entry is kept.
    if (seen.has(code) || code.endsWith('888')) return []
    seen.add(code)
    // CAD.3M.OF gives CAD, and CL001 gives CL by losing its last three characters. London's types
    // shorten the letters once more, to FC.CA.S.
    const letters = code.includes('.') ? code.split('.')[0]! : code.slice(0, -3)
    // Letters without an entry in the sources make this line throw, and with it the building of
    // the whole family.
    const { source, name, factor } = contracts.get(letters)!
    return [
      {
        code,
        market,
        type: market === 'XLME' ? `FC.${letters.slice(0, 2)}.S` : `FC.${letters}`,
        name: prod_name,
        traits: {
          decimals: decimals.find(([pattern]) => pattern.test(letters))?.[1] ?? 2,
          tick: ticks.get(letters) ?? 0,
          ...tradeIn(letters),
          ...(market === 'XLME' && { rule: 'londonMetal' }),
        },
        marker: SecurityFlag.MainContract,
        // London's cash contracts have a term of 0 and so cost the spot price, while the
        // three-month ones carry a quarter of a year.
        pricing: () => source(name, factor, ground, termOf(code)),
      },
    ]
  })
}

/** The contracts on the boards of the international futures screens; their types bear their letters. */
export const worldFutures: Family = {
  market: 'XCEC',
  type: 'FC',
  kind: 'worldFuture',
  category: 610,
  members: membersOf,
}
