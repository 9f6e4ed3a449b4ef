// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { openBars } from '../samples/barChart'
import { dailyPacket, olderPacket } from '../samples/dailyBars'
import { stubCanvas } from '../samples/testCanvas'
import type { ScriptIndicator } from '../indicators/scriptIndicator'
import { REDAROR_EVENT_ID as EVENT, type KLineDataPacket } from '../types'

// The host in these tests answers through `setTimeout`, so with fake timers a page arrives only
// when a step moves the clock.
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
})

const DAYS = 500
const MONTH = 22
const whole = dailyPacket(DAYS)

/** A chart whose host has so many older bars, and sends them in pages. */
function open(packet: KLineDataPacket, older: number) {
  const { facade, chart } = openBars()
  let left = older
  let known = packet
  // Each answer holds up to 250 bars, older than those of the page before. With 300 left, the
  // pages have 250 and 50, and the next answer has no rows but says that this was all.
  const send = () => {
    const count = Math.min(250, left)
    left -= count
    if (count) known = olderPacket(known, count)
    facade.AppendData(count ? known : { hasGotAllData: true })
  }
  facade.AddEventCallback({ event: EVENT.DOWNLOAD_NEWDATA, callback: () => setTimeout(send) })
  // The host lets a range fill the chart as soon as it is there.
  const fit = () => packet.lead && choose(MONTH)(chart)
  facade.AddEventCallback({ event: EVENT.RECV_HISTROY_DATA, callback: fit })
  // The callbacks have to be there first: a range is chosen while `SetData` runs, with no timer to
  // wait for.
  facade.SetData(packet)
  return chart
}
type Chart = ReturnType<typeof open>

const press = (key: string, times: number) => (chart: Chart) => {
  for (let i = 0; i < times; i++) {
    chart.OnKeyDown(new KeyboardEvent('keydown', { key }))
    // The host answers before the next press, so each zoom starts from the bars that the last one
    // brought.
    vi.advanceTimersByTime(100)
  }
}
const choose = (bars: number) => (chart: Chart) => {
  const [first, last] = [whole.data!.at(-bars)!, whole.data!.at(-1)!]
  chart.SetVisibleDateRange(first[0] as number, last[0] as number)
}
const lock = (chart: Chart) => chart.ranges.SetToolbarRangeLocked(true)
const goBack = (bars: number) => (chart: Chart) => {
  if (chart.scroll(-bars)) chart.onViewMoved()
  vi.advanceTimersByTime(100)
}
/**
 * The newest bar is found through `mainLength`, as pages in front move its index. Four decimals
 * leave room for the tiny differences that averages keep from where they start.
 */
const macdOf = ({ WindowIndex, mainLength }: Chart) =>
  (WindowIndex[2] as ScriptIndicator).OutVar.map(({ values }) => values[mainLength - 1]!.toFixed(4))

const wait = () => vi.advanceTimersByTime(100)
const out = press('ArrowDown', 4)
const page = { ...whole, data: whole.data!.slice(-150) }
/**
 * All 500 rows are in the packet, but `lead` becomes `viewport.first`, so the first 478 serve the
 * calculations without being shown.
 */
const led = { ...whole, lead: DAYS - MONTH }

// The last two columns are the bars from the left edge to the newest one, and the slots of the
// view. With 300 older bars, zooming out ends at 500 + 300 = 800, where `spreadAll` fits the view
// to what there is. Two steps back of 9 give 22 + 9 = 31, as only one of them moves the view.
test.each<[string, KLineDataPacket, number, ((chart: Chart) => void)[], number, number]>([
  ['a history shows its newest page', whole, 0, [], 160, 160],
  ['a page that is too short for it brings the next', page, 5000, [wait], 160, 160],
  ['zoomed out, older bars fill it', whole, 5000, [out], 1600, 1600],
  ['as do all that there are', whole, 300, [out], 800, 800],
  ['or those alone that it began with', whole, 0, [out], 500, 500],
  ['a range shows its own bars', led, 5000, [], MONTH, MONTH],
  ['a lock keeps to them', led, 5000, [lock, goBack(9), out], MONTH, MONTH],
  ['the way back leads out of a range', led, 5000, [goBack(9), goBack(9)], MONTH + 9, MONTH],
  ['and zooming out too', led, 0, [out], 88, 88],
])('%s, and the newest MACD is the same', (_name, packet, older, steps, bars, slots) => {
  const chart = open(packet, older)
  for (const step of steps) step(chart)
  const { offset, count } = chart.viewport
  expect([chart.mainLength - offset, count]).toEqual([bars, slots])
  expect(macdOf(chart)).toEqual(['0.0271', '0.0682', '-0.0822'])
})

test.each<[string, KLineDataPacket, ((chart: Chart) => void)[], number]>([
  ['in a page', whole, [], 160],
  ['in one that is too short for the view', page, [], 160],
  ['in a range', led, [choose(MONTH)], MONTH],
  ['on the way back', page, [goBack(150), goBack(100)], 410],
  ['in a wide view', page, [press('ArrowDown', 8)], DAYS + 300],
])('a sum over all bars is that of all %s', (_name, packet, steps, bars) => {
  const { facade, chart } = openBars({ Windows: [{}, { Index: 'VOL' }, { Index: 'OBV' }] })
  const all = olderPacket(whole, 300)
  const rows = [...all.data!, ...whole.data!]
  const volume = () =>
    (chart.WindowIndex[2] as ScriptIndicator).OutVar[0]!.values[chart.mainLength - 1]
  // The reference comes from all 800 rows at once, before there are callbacks through which the
  // chart could ask for more.
  facade.SetData({ ...whole, data: rows })
  const ofAll = volume()
  // Bars in front of those that may be shown: 300 for the whole packet, 800 - 150 = 650 for the
  // short one, 300 + 478 = 778 for the range.
  let hidden = rows.length - packet.data!.length + (packet.lead ?? 0)
  const answer = (data: KLineDataPacket['data']) =>
    facade.AppendData({ ...whole, data, lead: hidden, hasGotAllData: !hidden })
  // The rows that the packet lacks come in one go, with `hidden` as their lead: the sum gains
  // them, the view does not.
  const onAll = () => setTimeout(() => answer(rows.slice(0, rows.length - packet.data!.length)))
  const onOlder = () =>
    setTimeout(() => {
      // No rows are sent, just a smaller lead, which lets `append` show up to 100 more of those it
      // has.
      hidden = Math.max(0, hidden - 100)
      answer([])
    })
  facade.AddEventCallback({ event: EVENT.DOWNLOAD_ALLDATA, callback: onAll })
  facade.AddEventCallback({ event: EVENT.DOWNLOAD_NEWDATA, callback: onOlder })
  facade.SetData(packet)
  wait()
  for (const step of steps) step(chart)
  expect([chart.mainLength - chart.viewport.offset, volume()]).toEqual([bars, ofAll])
})

test('the cross keeps its bar while older ones fill the view, and the box beside the pointer goes', () => {
  const chart = open(whole, 5000)
  chart.OnMouseMove(400, 100)
  wait()
  press('ArrowLeft', 1)(chart)
  const { cursorRecord, LastPoint, tooltip } = chart
  tooltip.point(LastPoint.X!, LastPoint.Y!, 0, 0)
  vi.advanceTimersByTime(500)
  // Unless the box is seen here, its absence at the end would prove nothing.
  expect(tooltip.element.style.display).not.toBe('none')
  // A held key is faster than the host.
  for (let i = 0; i < 4; i++) chart.OnKeyDown(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
  wait()
  expect(chart.viewport.count).toBe(800)
  // Older rows raise the index of the bar under the cross, so its date is what tells that it is
  // the same one.
  expect(chart.cursorRecord!.Date).toBe(cursorRecord!.Date)
  expect(tooltip.element.style.display).toBe('none')
})

test('bars that come anew without the older ones ask for them where the user is', () => {
  const chart = open(whole, 5000)
  goBack(DAYS - 250)(chart)
  const { Date } = chart.SourceData!.Data[chart.viewport.offset]!
  chart.keepsPlace = true
  // The view went from bar 340 back to 90 of the first 500. Without the first 50 rows that bar is
  // at 40, less than a screen of 160 from the oldest, so a page is asked for: 450 + 250 = 700.
  chart.SetData({ ...whole, data: whole.data!.slice(50) })
  wait()
  const { Data } = chart.SourceData!
  expect([Data.length, Data[chart.viewport.offset]!.Date]).toEqual([DAYS + 200, Date])
})
