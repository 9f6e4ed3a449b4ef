/*
 * Takes raw records through flowOf to the ways a flow is shown and summed, then feeds minutes and
 * pushes to a FlowDay and reads its last points back as text. The order matters in the second
 * half: a day is built from its history, may continue an older day, and then goes on with pushes.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { shareSections } from '@/dictionaries/time/sessions'
import { FlowDay } from './flowDay'
import { chartedNet, flowOf, roundAmountText, shownNet, totalOf } from './flows'
import { netBuy, netInflow, NorthFund, SouthFund } from './funds'

/**
 * With the balance fixed at 500, a buy of 620 nets 620 - 500 = 120, and an inflow with 480 left
 * nets 500 - 480 = 20.
 */
const record = (business_amount: number, trade_status = 'TRADE', amount_status = 2) => ({
  business_amount,
  business_balance: 500,
  trade_status,
  amount_status,
})

// As a double, 2 ** 63 - 1 is 2 ** 63, so the largest balance meets the same comparison as the
// smallest. A veiled amount with a state has no figure, but is charted at 0.
it.each([
  ['a net buy', SouthFund, netBuy, record(620), [120, 120, undefined]],
  ['nothing bought', SouthFund, netBuy, record(0, 'TRADE', 3), [-500, -500, undefined]],
  ['a net inflow', NorthFund, netInflow, record(480), [20, 20, undefined]],
  ['a quota used up in the north', NorthFund, netInflow, record(0), [500, 500, undefined]],
  ['the largest balance', NorthFund, netInflow, record(2 ** 63 - 1), [undefined, 0, '充足']],
  ['the smallest balance', NorthFund, netInflow, record(-(2 ** 63)), [undefined, 0, '充足']],
  ['an ample south', SouthFund, netInflow, record(0, 'TRADE', 3), [undefined, 0, '充足']],
  ['a halted south', SouthFund, netInflow, record(0, 'HALT', 1), [undefined, 0, '暂停']],
  ['a status with a balance', SouthFund, netInflow, record(9, 'TRADE', 3), [491, 491, undefined]],
  ['no value', SouthFund, netBuy, record(NO_VALUE), [undefined, undefined, undefined]],
])('%s as a figure, a point and a state', (_, fund, measure, given, wanted) => {
  const flow = flowOf(fund, measure, given)
  expect([shownNet(flow), chartedNet(flow), flow?.state]).toEqual(wanted)
})

it('sums the inflows that are told, and a net buy only of both channels', () => {
  // The first leaves 20, the second is veiled and adds nothing. Two veiled ones give no total at
  // all, rather than 0.
  const [told, ample] = [480, 2 ** 63].map((left) => flowOf(NorthFund, netInflow, record(left)))
  expect(totalOf(netInflow, [ample, told])).toBe(20)
  expect(totalOf(netInflow, [ample, ample])).toBeUndefined()
  const bought = flowOf(SouthFund, netBuy, record(620))
  expect(totalOf(netBuy, [bought, bought])).toBe(240)
  expect(totalOf(netBuy, [bought, undefined])).toBeUndefined()
})

it('drops a fraction only where it is all zeros', () => {
  // The zeros must be followed by something other than a digit, so the 5 in "50.05亿" protects its
  // fraction.
  expect([520e8, 50e8, 50.05e8].map(roundAmountText)).toEqual(['520亿', '50亿', '50.05亿'])
})

describe('a day of flows', () => {
  const value = ([channel, time, value]: number[]) => ({
    channel: channel!,
    time: time!,
    value: value!,
  })
  const hongKong = [
    { open_time: 930, close_time: 1200 },
    { open_time: 1300, close_time: 1600 },
  ]
  const last = ({ points }: FlowDay, count: number) =>
    points.slice(-count).map((point) => Object.values(point).join(' '))

  it('joins the channels by minute, and carries on what one of them leaves out', () => {
    const one = [
      [0, 930, 1],
      [0, 931, 2],
      [0, 933, 4],
    ]
    const two = [
      [1, 931, 10],
      [1, 934, 20],
    ]
    // Nine points are asked for and five come, so this is the whole day. Channel 1 counts as 0
    // until its first value, and 0932, which neither list has, repeats 2 and 10.
    expect(last(new FlowDay(shareSections, [...one, ...two].map(value)), 9)).toEqual([
      '0930 1 0 1',
      '0931 2 10 12',
      '0932 2 10 12',
      '0933 4 10 14',
      '0934 4 20 24',
    ])
  })

  // A push counts for the minute that ends after it: 1129 goes to the point 1130, and 1300 to
  // 1301. A close has no later minute, so 1130 stays where it is for shares, but becomes 1131 in
  // Hong Kong, whose morning runs to 1200.
  it.each([
    ['replaces the point of its minute', shareSections, 1129, ['1130 5 7 12']],
    ['stays on the close before the break', shareSections, 1130, ['1130 5 7 12']],
    ['begins the afternoon', shareSections, 1300, ['1130 5 0 5', '1301 5 7 12']],
    ['is dropped when it is late', shareSections, 1128, ['1130 5 0 5']],
    ['goes on where Hong Kong does', hongKong, 1130, ['1130 5 0 5', '1131 5 7 12']],
    ["stays on Hong Kong's close", hongKong, 1600, ['1559 5 0 5', '1600 5 7 12']],
  ])('a push %s', (_, sections, time, wanted) => {
    const day = new FlowDay(sections, [value([0, 1130, 5])])
    day.push(value([1, time, 7]))
    expect(last(day, wanted.length)).toEqual(wanted)
  })

  it('goes on with what was pushed since a history that is behind', () => {
    const pushed = new FlowDay(shareSections, [value([0, 930, 1])])
    pushed.push(value([1, 932, 7]))
    const day = new FlowDay(shareSections, [value([0, 930, 1]), value([0, 931, 2])])
    // The history ends at 0931. A push at 931 makes the next point, 0932, while one at 932 makes
    // 0933 and would leave a minute out.
    expect([931, 932].map((time) => day.isBehind(time))).toEqual([false, true])
    day.continue(pushed)
    day.push(value([0, 933, 3]))
    // After the history's last minute the older day's points are taken as they stand, so channel 0
    // falls back from 2 to 1 until its own push brings 3.
    expect(last(day, 4)).toEqual(['0931 2 0 2', '0932 1 0 1', '0933 1 7 8', '0934 3 7 10'])
  })

  it('begins an empty day with a push, at the index of its minute', () => {
    const day = new FlowDay(shareSections, [])
    day.push(value([1, 931, 7]))
    // The minutes before the push are there without values, which keeps 0932 at index 2.
    expect(last(day, 9)).toEqual(['0930', '0931', '0932 0 7 7'])
  })
})
