import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'

const { market, securityOf } = stoppedMarket({ date: 20261225 })

test.each(['801010.XBHS', '885001.XBHS'])(
  '%s is as busy on days that are summed from its members as before them',
  (key) => {
    const index = securityOf(key)
    const { dayIndex } = market.moment(index)
    const meanVolume = (from: number, until: number) => {
      let sum = 0
      for (let day = from; day < until; day++) sum += market.path(index, day).volumes.at(-1)!
      return sum / (until - from)
    }
    const [summed, before] = [
      meanVolume(dayIndex - 4, dayIndex),
      meanVolume(dayIndex - 30, dayIndex - 10),
    ]
    expect(summed / before).toBeGreaterThan(0.5)
    expect(summed / before).toBeLessThan(2)
  },
)
