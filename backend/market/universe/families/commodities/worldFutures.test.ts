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

it("London's official and unofficial prices after a holiday are those of the last afternoon and evening that traded", () => {
  const thursday = stoppedMarket({ date: 20261224, clock: '21:01' })
  const [official, unofficial] = ['CAD.3M.OF.XLME', 'CAD.3M.UN.XLME'].map((code) => read(code))
  expect(official).toBe(thursday.read('CAD.3M.OF.XLME'))
  expect(unofficial).not.toBe(official)
})
