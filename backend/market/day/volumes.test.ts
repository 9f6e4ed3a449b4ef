/*
 * Checks the volumes of generated days on a market stopped at one date: their level, their change
 * from day to day, and their spread over the minutes. A path's volumes run up through the day, so
 * the last point is the day's total and a difference of two points is what was traded between
 * them.
 */
import { expect, test } from 'vitest'
import { stoppedMarket } from '../../testing/market'
import { keyOf } from '../security'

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
    // The four latest finished days against twenty older ones; the days in between belong to
    // neither mean.
    const [summed, before] = [
      meanVolume(dayIndex - 4, dayIndex),
      meanVolume(dayIndex - 30, dayIndex - 10),
    ]
    expect(summed / before).toBeGreaterThan(0.5)
    expect(summed / before).toBeLessThan(2)
  },
)

const volumesOf = (key: string, days: number) => {
  const security = securityOf(key)
  const { dayIndex } = market.moment(security)
  return Array.from({ length: days }, (_, back) =>
    market.path(security, dayIndex - 1 - back).volumes.at(-1)!,
  )
}

test.each(['RB888.XSGE', 'AP888.XZCE', 'CU888.XSGE', 'IF888.CCFX'])(
  "%s swells and ebbs: a day's volume is like that of the day before",
  (key) => {
    const volumes = volumesOf(key, 60)
    // Logarithms make a tripling and a fall to a third equally large steps.
    const steps = volumes.slice(1).map((volume, i) => Math.abs(Math.log(volume / volumes[i]!)))
    expect(Math.max(...steps)).toBeLessThan(Math.log(3))
    // Volumes that hardly changed would pass the limit on steps, but not this.
    expect(Math.max(...volumes) / Math.min(...volumes)).toBeGreaterThan(2)
  },
)

test('a quiet month trades as little as it says', () => {
  const quiet = market.universe
    .ofMarket('XSGE.FC')
    .filter(({ expiry, kind }) => expiry && kind.volume > 100 && kind.volume < 5000)
  // An empty list would let the loop pass without checking anything.
  expect(quiet.length).toBeGreaterThan(10)
  for (const month of quiet) {
    const volumes = volumesOf(keyOf(month), 10)
    const mean = volumes.reduce((sum, volume) => sum + volume) / volumes.length
    expect(mean / month.kind.volume, month.name).toBeLessThan(3)
  }
})

test.each(['PP2711.XDCE', 'CY888.XZCE', 'M2703.XDCE', '01801.XHKG-M'])(
  'no two minutes of %s need trade alike, however little that is',
  (key) => {
    const security = securityOf(key)
    const { volumes } = market.path(security, market.moment(security).dayIndex - 1)
    // Leaving out point 0 shifts the index, so volumes[i] is the point before.
    const minutes = Array.from(volumes.subarray(1), (volume, i) => volume - volumes[i]!)
    const dealt = minutes.filter((volume) => volume)
    // For each minute with deals, how many share its volume, itself included: 4 alike among 10
    // give 0.4, which already fails.
    const counts = dealt.map((volume) => dealt.filter((other) => other === volume).length)
    expect(dealt.length).toBeGreaterThan(5)
    expect(Math.max(...counts) / dealt.length).toBeLessThan(0.4)
  },
)

// The numbers are points of the path, counted in trading minutes from the opening, not times of
// the clock.
test.each([
  ['RB888.XSGE', 'when the morning begins', 'in the middle of it', 120, 165],
  ['AU888.XSGE', 'when the morning begins', 'in the middle of it', 330, 375],
  ['NIY001.CMES', 'in the evening', 'after noon', 900, 300],
  ['USDCNY.T.FXCFES', 'in the morning', 'at night', 45, 650],
])('%s trades more %s than %s', (key, _, __, busyFrom, calmFrom) => {
  const security = securityOf(key)
  const { dayIndex } = market.moment(security)
  let [busy, calm] = [0, 0]
  for (let day = dayIndex - 10; day < dayIndex; day++) {
    const { volumes } = market.path(security, day)
    // Fifteen minutes of trading, as from point 120 to 135, summed over ten days so that no single
    // day decides.
    busy += volumes[busyFrom + 15]! - volumes[busyFrom]!
    calm += volumes[calmFrom + 15]! - volumes[calmFrom]!
  }
  expect(busy / calm).toBeGreaterThan(1.4)
})
