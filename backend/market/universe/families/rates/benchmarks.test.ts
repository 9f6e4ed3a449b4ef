/*
 * Reads four three-month rates at three clock times of one day to see when the market date of each
 * moves on.
 */
import { describe, expect, it } from 'vitest'
import { stoppedMarket } from '../../../../testing/market'

describe('rates among banks are those of the day before until they are fixed', () => {
  const days = ['10:30', '11:30', '20:00'].map((clock) => stoppedMarket({ date: 20261223, clock }))

  it.each([
    ['BBSW3M', 23, 23, 23],
    ['HIBOR3M', 22, 23, 23],
    ['EURIBOR3M', 22, 22, 23],
    ['TSOFR3M', 22, 22, 23],
  ])('%s', (code, ...expected) => {
    // The remainder by 100 leaves the day: 20261223 becomes 23.
    const dates = days.map(({ read }) => read(`${code}.GLMM`, 'market_date') % 100)
    expect(dates).toEqual(expected)
  })
})
