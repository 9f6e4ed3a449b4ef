import { expect, it } from 'vitest'
import { dayOfDate } from '../../../time/calendar'
import { DAY } from '../../../models/walk'
import { deliveryOf } from './currencyTerms'

it.each([
  ['the next trading day', '1W', 20260423, 20260506],
  ['its own day', '1M', 20260127, 20260227],
  ['the last trading day of a month that ends on a Saturday', '2M', 20260827, 20261030],
])('a forward is delivered on %s (%s from %i)', (_, term, date, delivery) =>
  expect(deliveryOf(term)(dayOfDate(date) * DAY + 600)).toBe(delivery),
)
