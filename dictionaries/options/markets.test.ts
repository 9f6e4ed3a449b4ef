/*
 * Checks how option markets turn server data into varieties, block codes and ordered strikes, and
 * how curves, stored choices and terms are handled around them. The market cases run the chain a
 * page would: a summary gives varieties, the axes give a strike, and both go into `blockOf`. The
 * ordering cases send the same axes through `alongStrikeAxis`, with the rate that `atmRateOf`
 * reads from a text. The cases share only the constant `listed`, so they can run in any order.
 */
import { describe, expect, it } from 'vitest'
import { namedAsTheyAre, offered } from '../choices'
import { deltaBlockOf } from './deltaCurves'
import { alongStrikeAxis, axesOfBlocks, optionMarkets, varietiesOf } from './markets'
import { atmRateOf } from './strikes'
import { rowsByTerm } from './terms'

/**
 * Stands in for the axes of XBMM.SWN, the one market without `axes` of its own.
 * "SWN.LPR1Y_ATM-25_1Y.C" is cut at the dots and then at the underscores, which gives the strike
 * "ATM-25" and the tenor "1Y"; repeats are dropped.
 */
const listed = axesOfBlocks(
  ['ATM_1Y', 'ATM_2Y', 'ATM-25_1Y', 'ATM-50_1Y', 'ATM+25_1Y', 'ATM+50_2Y'].map(
    (block) => `SWN.LPR1Y_${block}.C`,
  ),
)

describe('the markets', () => {
  // prettier-ignore
  it.each([
    ['XBFXOPV', 'XBFXOPV.USDCNY_OPT', 'USDCNY', '25P', 'USDCNY_OPT_25D_PUT.XBFXOPV'],
    ['XBCMOPV', 'XBCMOPV.AL_OPT', 'Aluminium.LME', '5C', 'AL_OPT_5D_CALL.XBCMOPV'],
    ['XBSWOPV', 'XBSWOPV.USD_LIBOR_OPT', 'USD LIBOR', 'ATM+150', 'USD_LIBOR_OPT_ATM+1501Y.XBSWOPV'],
    ['XBCFOPV', 'XBCFOPV.USD_SOFR_CAP', 'USD_SOFR', '0.25', 'USD_SOFR_CAP_0.25.XBCFOPV'],
    ['XBMM', 'XBMM.CAP.LPR1Y', 'LPR1Y', 'ATM', 'CAP.LPR1Y_ATM.C.XBMM'],
    ['XBMM', 'XBMM.CAP.LPR1Y', 'LPR1Y', '+5BP', 'CAP.LPR1Y_ATM+5BP.C.XBMM'],
    ['XBMM.SWN', 'XBMM.SWN.LPR5Y', 'LPR5Y', 'ATM-25', 'SWN.LPR5Y_ATM-25_1Y.C.XBMM'],
  ] as const)('%s calls %s %s, and has %s in %s', (code, type, name, strike, block) => {
    const market = optionMarkets[code]
    // The interbank summary gets an additional type that is neither a cap nor a swaption.
    // `varietyOf` answers nothing for it, so exactly one name must remain.
    const types = code.startsWith('XBMM') ? ['XBMM.SIRS.C', type] : [type]
    // Only XBCMOPV takes its name from `hq_type_name`; the other markets cut theirs out of the
    // type code, so one shared summary does for all rows.
    const summary = { hq_type_code: '', market_code: '', hq_type_name: 'Aluminium.LME' }
    const type_grp = Object.fromEntries(types.map((each) => [each, summary]))
    const varieties = varietiesOf(market, { type_grp })
    expect(varieties.map((variety) => variety.name)).toEqual([name])
    // The search goes by `value`, while several markets build the block from `name`: "25P" is
    // found, and "25D_PUT" ends up in the code.
    const column = (market.axes ?? listed).strikes.find(({ value }) => value === strike)!
    expect(market.blockOf(varieties[0]!, column, '1Y')).toBe(block)
  })

  // prettier-ignore
  it.each([
    ['XBFXOPV', undefined, /^10P 25P ATM 25C 10C$/],
    ['XBCMOPV', undefined, /^5P 10P 15P 20P 25P 30P 35P 40P ATM 40C 35C 30C 25C 20C 15C 10C 5C$/],
    ['XBSWOPV', undefined, /^ATM-500 ATM-450 .* ATM-100 ATM-50 ATM ATM\+50 ATM\+100 .* ATM\+500$/],
    ['XBMM', undefined, /^-30BP -25BP .* -5BP ATM \+5BP \+10BP .* \+30BP$/],
    ['XBMM.SWN', undefined, /^ATM-50 ATM-25 ATM ATM\+25 ATM\+50$/],
    ['XBCFOPV', 'ATM (2.60)', /^0.25 0.5 .* 2.5 ATM 2.75 .* 6$/],
    ['XBCFOPV', 'ATM (2.50)', / 2.25 ATM 2.5 /],
    ['XBCFOPV', 'ATM (-0.45)', /^ATM 0.25 /],
    ['XBCFOPV', 'ATM (12.125)', / 6 ATM$/],
    ['XBCFOPV', 'ATM', /^[^A]+$/],
  ] as const)('%s orders its strikes, with %s', (code, type, order) => {
    const market = optionMarkets[code]
    // Only XBCFOPV needs the rate, since its other strikes are absolute: 2.60 puts ATM between 2.5
    // and 2.75. At 2.50 the two tie, and the stable sort keeps ATM first, as `capRates` lists it.
    // Without a number in brackets ATM has no position and drops out.
    const strikes = alongStrikeAxis(market, (market.axes ?? listed).strikes, atmRateOf(type))
    expect(strikes.map(({ value }) => value).join(' ')).toMatch(order)
  })

  it('has a block of Delta parameters for each rate and spot', () => {
    // The spot rate is the outer loop, so the three CPR names come before the three MQR ones. Both
    // numbers count from 1.
    const blocks = [1, 2].flatMap((spot) => [1, 2, 3].map((rate) => deltaBlockOf(rate, spot)))
    const names = ['CPRS', 'CPR3S', 'CPR7R', 'MQRS', 'MQR3S', 'MQR7R']
    expect(blocks).toEqual(names.map((name) => `FXDELTA.${name}.C.XBFX`))
  })
})

it.each([
  [{ name: 'old name', value: 'C' }, 'B', 'C'],
  ['C', 'B', 'C'],
  [{ value: 'gone' }, 'B', 'B'],
  [[7], 'gone too', 'A'],
  [null, undefined, 'A'],
])('takes the stored %j, with the usual %s, for %s', (stored, usual, chosen) => {
  // A stored choice may be an object or the bare value, and counts only while its value is still
  // in the list; then comes the usual one, then the first.
  expect(offered(namedAsTheyAre(['A', 'B', 'C']), stored, usual)!.value).toBe(chosen)
})

it('leaves a gap where a block lacks a term, and moves no other member', () => {
  // No block has all three terms, so their order comes from `compareTenors`, which puts 3M before
  // 1Y. The empty block still keeps its place as a gap in each row.
  const rows = rowsByTerm([['1M', '1Y'], [], ['1M', '3M']], String)
  expect(rows).toEqual([
    { term: '1M', members: ['1M', undefined, '1M'] },
    { term: '3M', members: [undefined, undefined, '3M'] },
    { term: '1Y', members: ['1Y', undefined, undefined] },
  ])
})
