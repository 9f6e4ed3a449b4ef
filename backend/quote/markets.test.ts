/*
 * Checks that a market's summary gives quote types the decimals and trading hours of the
 * instruments they belong to.
 */
import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { summaryOf } from './markets'

it('describes best quotes, which no list has, by the decimals and hours of what they are of', () => {
  const { source } = stoppedMarket({ date: 20261225 })
  const [market] = summaryOf(source, { en_finance_mic: 'FXCFES' }).data.finance_mic_grp
  const typeOf = (type: string) =>
    market!.type_grp.find(({ hq_type_code }) => hq_type_code === type)!
  const [deals, quotes] = ['FSRH', 'FSQX'].map(typeOf)
  expect(quotes).toMatchObject({
    px_precision: 4,
    trade_section_grp: [{ opentime: 930, closetime: 2330 }],
  })
  expect(quotes!.px_precision).toBe(deals!.px_precision)
  // Two decimals here beside four above show that precision is found type by type, not once for
  // the market.
  expect(typeOf('FWQX').px_precision).toBe(2)
})
