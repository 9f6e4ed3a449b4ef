/*
 * Builds the interbank lending rates of foreign currencies and the lists derived from them.
 * lendingRate is the root: a currency's curve, a margin that grows with the term, and a shared
 * shortage. The weighted averages are means of the dollar loans, the reference rate adds to the
 * same rate, and the sentiment index reads the dollar's shortage directly. Blocks are made on
 * demand, when a key matches a family's pattern.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import { currencyOf } from '../../../models/currencyTable'
import type { Series } from '../../../models/walk'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import type { Family, Ground } from '../../family'

const currencies = words('USD EUR JPY HKD GBP AUD CAD')

/** How short of a currency the banks are, around 0. It moves the shortest terms most. */
const shortageOf = (currency: string, { walks }: Ground) => walks(`shortage ${currency}`, 0.02, 6)

/** Banks ask more of one another than the currency's curve pays, and the more the longer they lend. */
function lendingRate(currency: string, term: string, ground: Ground): Series {
  const [{ at }, years] = [ground.curves.of(currency), tenorYears(term)]
  const shortage = shortageOf(currency, ground)
  // The margin grows with the root of the term: 0.155 at three months and 0.28 at one year.
  const above = 0.03 + 0.25 * Math.sqrt(years)
  // The shortage is divided by 1 at the shortest end, by 2.5 at three months and by 7 at one year.
  return (minute) => at(years, minute) + above + shortage(minute) / (1 + 6 * years)
}

const lendingBlock = (currency: string): Block => [
  `${currency}.DEPO.NT.XBFX`,
  words('ON TN SN 1W 2W 3W 1M 2M 3M 4M 5M 6M 9M 1Y').map((term) => {
    const name = `${currencyOf(currency).name}拆借${term}`
    return termEntry(`${currency}DEPO${term}`, term, { name }, (ground) => ({
      price: lendingRate(currency, term, ground),
      fields: { last_ext_px: (_, last) => last },
    }))
  }),
]

/** The means of the day's loans. The branches of foreign banks get dollars a little cheaper than those at home. */
const weightedList = (type: string, title: string, above: number): Block => [
  `FXCFES.${type}`,
  words('ON 1W 2W 1M 3M 6M').map((term) =>
    termEntry(`USD${type}${term}`, term, { type, name: title + term }, ({ meanOf }) => {
      // The code must be one that lendingBlock makes for USD, so the terms above have to be among
      // its own.
      const mean = meanOf(`USDDEPO${term}.FXCFES`)
      return { price: (minute) => mean(minute) + above }
    }),
  ),
]

const referenceList = (): Block => [
  'FXCFES.FC',
  words('ON 1W 2W 1M 3M 6M 9M 1Y').map((term) => {
    const identity = { type: 'FC', kind: 'shibor', name: `CIROR美元${term}` } as const
    return termEntry(`USDCIROR${term}`, term, identity, (ground) => {
      // Built on the same rate as the dollar loans, so the two move together and stay 0.02 apart.
      const rate = lendingRate('USD', term, ground)
      // The reference rate is an offer.
      const price: Series = (minute) => rate(minute) + 0.02
      return { price, groups: { 1: price } }
    })
  }),
]

/** Above 50, dollars are short. */
const sentimentList = (): Block => [
  'FXCFES.UFI',
  [
    {
      code: 'USDUFI',
      make: (ground) => ({
        type: 'UFI',
        kind: 'parity',
        name: '美元拆借资金面情绪指数',
        traits: { decimals: 2 },
        pricing() {
          const shortage = shortageOf('USD', ground)
          // The tanh holds the index between 25 and 75. No shortage gives 50, and a shortage of
          // 0.05 gives about 59.5.
          return { price: (minute) => 50 + 25 * Math.tanh(8 * shortage(minute)) }
        },
      }),
    },
  ],
]

const lent = { kind: 'moneyRate', category: 801 } as const

const loans: Family = {
  ...lent,
  market: 'FXCFES',
  type: 'FDR',
  typeNames: {
    FDR: '外币拆借',
    FDA: '美元拆借加权成交利率',
    FDAS: '境内银银间美元拆借加权成交利率',
    FC: '境内美元同业拆放参考利率',
    UFI: '美元拆借资金面情绪指数',
  },
  ...onDemand(/^FXCFES\.(FDAS?|FC|UFI)$|\.DEPO\./, () => [
    ...currencies.map(lendingBlock),
    weightedList('FDA', '银行间美元拆借加权', 0),
    weightedList('FDAS', '境内银银间美元拆借加权', 0.035),
    referenceList(),
    sentimentList(),
  ]),
}

/**
 * One row for each currency, made from the same block that loans lists, so both cover the same
 * currencies.
 */
const lentCurrencies: Family = {
  ...lent,
  market: 'XBFX',
  type: 'FCL.NT',
  ...onDemand(/^FXBK\.FCL\./, () => [
    [
      'FXBK.FCL.NT',
      currencies.map((code) => blockRow(lendingBlock(code), 'FCL.NT', currencyOf(code).name)),
    ],
  ]),
}

export const currencyLendingFamilies = [loans, lentCurrencies]
