/*
 * Checks the cleaning of typed text and the request built from the terms. The first table goes
 * from text to number, field kind by field kind; the second counts the fixings of an average
 * before the start date.
 */
import { expect, it } from 'vitest'
import { cleaning } from './cleaning'
import { defaultParameters, pricingRequest } from './pricing'

// "-1.2.3" reads as -1.23, which a price lifts to 0. In ".-2" the leading point goes first, so the
// minus leads and counts.
it.each<[keyof typeof cleaning, string, number]>([
  ['price', '-1.2.3', 0],
  ['price', '1.2.3', 1.23],
  ['price', '1-a2', 12],
  ['price', '１２．５', 12.5],
  ['price', '1600,5', 1600.5],
  ['price', '1,500', 1500],
  ['rate', '－1。5', -1.5],
  ['rate', '-1.2.3', -1.23],
  ['rate', '.-2', -2],
  ['rate', '-', 0],
  ['average', '0.5', 0.5],
  ['average', '007', 7],
  ['days', '0', 1],
  ['days', '-3', 1],
])('a field of the kind %s makes of "%s" %f', (kind, text, value) => {
  expect(cleaning[kind](text)).toBe(value)
})

const underlying = { prod_code: '000300', finance_mic: 'CCFX-O' }

// From 1 January to 15 February are 45 days, and 45 / 7 gives 6 whole periods. A start before the
// averaging gives 0, not a negative count.
it.each([
  ['2024-02-15', 6],
  ['2023-11-15', 0],
])('on %s, %i of twelve fixings are past', (startDate, done) => {
  // The whole span is 90 days, so 90 / 7 gives 12 fixings.
  const averaging = { averageStart: '2024-01-01', averageEnd: '2024-03-31', averageFrequency: 7 }
  const terms = { ...defaultParameters(), ...averaging, startDate, localCurrency: 1.1 }
  expect(pricingRequest(terms, { underlying, isForeign: true, isAsian: true })).toMatchObject({
    hq_type_code: 'XSHG',
    exercise_type: 'S',
    qsp_option_riskfree_rate: 0.011,
    qsp_option_n: 12,
    qsp_option_j: done,
  })
})
