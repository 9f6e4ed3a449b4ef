import { expect, it } from 'vitest'
import { stoppedMarket } from '../../../../testing/market'

const { read } = stoppedMarket({ date: 20261228, clock: '10:30' })

it.each([
  ['QM001.XNYM', 'CL001.XNYM'],
  ['QG001.XNYM', 'NG001.XNYM'],
])('%s has the change of %s, of which it is a small part', (small, whole) => {
  const [change, wholeChange] = [small, whole].map((code) => read(code, 'px_change_rate'))
  expect(Math.abs(change! - wholeChange!)).toBeLessThan(0.2)
})
