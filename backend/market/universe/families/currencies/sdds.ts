/*
 * Publishes yuan exchange rates and a few benchmark interest rates under codes that begin with
 * SDDS. Nothing is modelled here: prices come from the pairs, the treasury curve and the means of
 * two interbank rates, which is why they agree with those markets.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import type { Series } from '../../../models/walk'
import { onDemand, type Entry } from '../../blocks'
import type { Family, Ground } from '../../family'
import { yuanPairs } from './currencyPairs'

/** Published once a day. These lists name their foremost rate last. */
const published = { kind: 'closingCurve' } as const

/**
 * An empty term stands for the spot rate, in the code, the name and the price alike.
 */
const ratesOf = (type: string, term = '') =>
  yuanPairs()
    .map((pair): Entry => ({
      code: `SDDS${pair.code}${term}`,
      make: (ground) => ({
        type,
        name: `SDDS ${pair.name}${term ? `远期${term}` : '即期'}`,
        traits: { decimals: pair.decimals },
        // A forward is priced for the length its term's name tells, without regard to holidays.
        pricing: () => ({
          price: pair.priceOf(ground, term ? tenorYears(term) : 0),
          fields: { money_type: pair.code, contract_unit: pair.unit },
        }),
      }),
    }))
    .reverse()

const exchangeRates: Family = {
  ...published,
  market: 'FXCFES',
  type: 'SSR',
  typeNames: { SSR: 'SDDS即期汇率', SFR: 'SDDS远期汇率' },
  category: 801,
  ...onDemand(/^FXCFES\.S[SF]R$/, () => [
    ['FXCFES.SSR', ratesOf('SSR')],
    ['FXCFES.SFR', [...ratesOf('SFR', '3M'), ...ratesOf('SFR', '6M')]],
  ]),
}

const treasury =
  (years: number) =>
  ({ curves }: Ground): Series =>
  (minute) =>
    curves.yieldOf('treasury', years, minute)

/**
 * Years are given as a number, so three months are 0.25.
 */
const benchmarks: [code: string, name: string, priceOf: (ground: Ground) => Series][] = [
  ['GB10Y', '10年期国债收益率', treasury(10)],
  ['GB3M', '3个月国债收益率', treasury(0.25)],
  ['R007', '7天质押式回购加权利率', ({ meanOf }) => meanOf('R007.MMCFES')],
  ['IBO001', '隔夜同业拆借加权利率', ({ meanOf }) => meanOf('IBO001.MMCFES')],
]

const interestRates: Family = {
  ...published,
  market: 'MMCFES',
  type: 'SOC',
  typeNames: { SOC: 'SDDS利率' },
  category: 309,
  ...onDemand(/^MMCFES\.SOC$/, () => [
    [
      'MMCFES.SOC',
      benchmarks.map(([code, name, priceOf]) => ({
        code: `SDDS${code}`,
        make: (ground) => ({
          name: `SDDS ${name}`,
          // The day's means are known once the interbank market has closed.
          traits: { rule: 'valuation' },
          // The name is repeated as a field because these rates have no pair to refer to.
          pricing: () => ({ price: priceOf(ground), fields: { data_name: name } }),
        }),
      })),
    ],
  ]),
}

export const sddsFamilies = [exchangeRates, interestRates]
