/*
 * Holds deliveries, lengths and option expiries to fixed dates near holidays and month ends, asked
 * at ten in the morning, when the turn to that day's deliveries is over.
 */
import { expect, it } from 'vitest'
import { DAY } from '../../../models/walk'
import { dateOfDay, dayOfDate } from '../../../time/calendar'
import { deliveryOf, expiryOf, yearsOf } from './currencyTerms'

it.each([
  ['the next trading day', '1W', 20260423, 20260506],
  ['its own day', '1M', 20260127, 20260227],
  ['the last trading day of a month that ends on a Saturday', '2M', 20260827, 20261030],
])('a forward is delivered on %s (%s from %i)', (_, term, date, delivery) =>
  expect(deliveryOf(term)(dayOfDate(date) * DAY + 600)).toBe(delivery),
)

// The week dealt on 23 December starts on the 25th. New Year's Day moves its end to 4 January: ten
// days.
it.each([
  ['1M', 20260311, 31],
  ['1M', 20260114, 39],
  ['1W', 20261223, 10],
  ['ON', 20261231, 4],
])('a swap of %s that is dealt on %i takes %i days', (term, date, days) =>
  expect(yearsOf(term)(dayOfDate(date) * DAY + 600) * 365).toBeCloseTo(days, 9),
)

it.each([
  ['1M', 20270127],
  ['2M', 20270224],
  ['18M', 20280628],
])('an option of %s ends two trading days before its currencies are delivered', (term, expiry) =>
  expect(dateOfDay(expiryOf(term)(dayOfDate(20261228) * DAY + 600))).toBe(expiry),
)
