// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { shareSections } from '@/dictionaries/time/sessions'
import type { REDaror } from '../facade/redaror'
import { BuildMinuteCoordinate } from '../intraday/minuteCoordinate'
import { openChart, stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT } from '../types'
import type { GlobalForeignTickChartContainer } from './globalForeignTicks'
import type { MultiTickChartContainer } from './multiTicks'
import type { TickItem } from './types'

/**
 * The chart opened last. Each call of open sets it, and its container is disposed of after the
 * test.
 */
let chart: REDaror
beforeEach(() => {
  vi.useFakeTimers()
  stubCanvas()
})
afterEach(() => {
  chart.REDarorContainer?.dispose()
  vi.useRealTimers()
})

/**
 * Opens a chart of a type and loads one packet into it. Members of the packet win over the common
 * ones; the yclose of 7 is the base that changes in percent and YClose are checked against.
 */
function open<T>(Type: string, packet: object): T {
  const Border = { Left: 30, Right: 30, Top: 30, Bottom: 20 }
  chart = openChart({ Type, Symbol: 'USDCNH.RDNQ', Border })
  const common = { symbol: 'USDCNH.RDNQ', px_precision: 4, yclose: 7 }
  const data = { ...common, ...packet } as never
  chart.SetData(data, shareSections, BuildMinuteCoordinate(shareSections))
  return chart.REDarorContainer as unknown as T
}

/** A tick every 3 seconds from 10:00 on. */
const timeAt = (i: number) => {
  // 36,000 seconds are 10:00. For i = 500 it is 37,500 seconds, which gives 10, 25 and 0, so
  // '102500'; the fractions of hours and minutes are cut off by floor.
  const seconds = 36_000 + 3 * i
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
  return parts.map((part) => String(Math.floor(part)).padStart(2, '0')).join('')
}

describe('an international currency', () => {
  // Buying, selling and middle price differ, so that a Close tells which line it was taken from.
  const item = (i: number, more: Partial<TickItem> = {}): TickItem => ({
    time: timeAt(i),
    date: 20261225,
    buyPrice: 7.1,
    sellPrice: 7.3,
    middlePrice: 7.2,
    ...more,
  })
  const items = (count: number) => Array.from({ length: count }, (_, i) => item(i))
  const openTicks = (count: number, lines = ['buyPrice', 'sellPrice']) =>
    open<GlobalForeignTickChartContainer>('国际外汇Tick图', {
      data: items(count),
      globalForeignTickDataOptions: lines,
    })

  // One case below the fewest slots, one between the bounds and one above the most. In the last,
  // 250 ticks less 100 slots leave 150 before the view.
  test.each([
    [10, 16, 0],
    [60, 60, 0],
    [250, 100, 150],
  ])('of %s ticks it shows %s from number %s on', (count, slots, offset) => {
    expect(openTicks(count).viewport).toMatchObject({ count: slots, offset })
  })

  // The view begins at 150 - 100 = 50. One newer tick makes it 51, and 20 older ones push it to
  // 71, so the same ticks stay in sight. The older ones repeat times that are already there, yet
  // all of them are kept: 150 + 1 + 20 = 171.
  test('new ticks move the view to the newest one, and older ones leave it there', () => {
    const container = openTicks(150)
    container.UpdateLastData([item(150)])
    expect(container.viewport.offset).toBe(51)
    container.AppendGlobalForeignTickData(items(20))
    expect(container.viewport.offset).toBe(71)
    expect(container.SourceData!.length).toBe(171)
  })

  // The first arrow key puts the cross on the newest tick, 149, and the second on 148. Only a
  // cross on the newest tick moves along when tick 150 comes.
  test.each([
    ['stays on its tick', 2, 148],
    ['goes on from the newest one', 1, 150],
  ])('while ticks come, the cross %s', (_name, keys, after) => {
    const container = openTicks(150)
    for (let i = 0; i < keys; i++) {
      container.OnKeyDown(new KeyboardEvent('keydown', { key: 'ArrowLeft' }))
      container.DrawStart()
    }
    container.UpdateLastData([item(150)])
    expect(container.cursorDataIndex).toBe(after)
  })

  test('older ticks leave the cross on its tick, and a view that was scrolled back where it is', () => {
    const container = openTicks(150)
    // The first key lands on 149, so the 110th lands on 40. That is before the first view, which
    // began at 50, and so the view is pulled back to 40 as well.
    for (let i = 0; i < 110; i++)
      container.OnKeyDown(new KeyboardEvent('keydown', { key: 'ArrowLeft' }))
    const seen = () => [container.viewport.offset, container.cursorDataIndex]
    expect(seen()).toEqual([40, 40])
    container.AppendGlobalForeignTickData(items(20))
    expect(seen()).toEqual([60, 60])
  })

  // Zooming in halves 100 slots to 50. The end stays at 250, so the view begins at 200, while the
  // pointer, at slot 25 before, is now at about slot 12 without having moved.
  test('without a cross, the view stays with the newest tick while it zooms, and the labels at the pointer', () => {
    const container = openTicks(250)
    container.DrawStart()
    container.ChartCorssCursor!.IsShowCorss = false
    container.OnMouseMove(container.Frame.main.GetXFromIndex(25), 100)
    container.ZoomTick('UPARROW')
    expect(container.viewport).toMatchObject({ count: 50, offset: 200 })
    expect(Math.round(container.CursorIndex)).toBe(12)
  })

  // The middle price comes first in the packet and in the drawing order, but the buying price is
  // still the price of the point. Once that line is gone, points already loaded must change their
  // Close from 7.1 to 7.3.
  test('the buying price is the price of a point, and without its line the selling price', () => {
    const container = openTicks(20, ['middlePrice', 'buyPrice', 'sellPrice'])
    const lines = () => container.ChartPaint.map((line) => (line as { LineName?: string }).LineName)
    expect([lines()[0], container.SourceData!.Data[0]!.Close]).toEqual(['MiddlePrice', 7.1])
    container.DeleteGrobalForeignDataOptions('buyPrice', ['middlePrice', 'sellPrice'])
    expect([lines(), container.SourceData!.Data[0]!.Close]).toEqual([
      ['MiddlePrice', 'SellPrice'],
      7.3,
    ])
  })

  // Against a base of 7, the prices are 1.4286% and 1.4314% higher. With two decimals all five
  // labels would read 1.43%, so a third one is needed to tell them apart.
  test('that hardly moves has another change on each line', () => {
    const container = open<GlobalForeignTickChartContainer>('国际外汇Tick图', {
      data: [item(0, { buyPrice: 7.1 }), item(1, { buyPrice: 7.1002 })],
      globalForeignTickDataOptions: ['buyPrice'],
    })
    container.SetSplitType(2)
    container.DrawStart()
    const texts = container.Frame.main.HorizontalInfo.map(({ Message }) => Message[1])
    expect(texts).toEqual(['1.427%', '1.429%', '1.430%', '1.431%', '1.433%'])
  })

  // The second 23:59 replaces 7.1 with 7.2. 00:01 follows although its clock time is smaller,
  // because its date is later. 23:58 is then earlier than the newest point and is dropped.
  test('of several days, a later minute follows and the newest one is replaced', () => {
    const minute = (time: string, buyPrice: number, date = 20261225) =>
      item(0, { time, date, buyPrice })
    const container = open<GlobalForeignTickChartContainer>('国际外汇历史Tick图', {
      data: [minute('2359', 7.1)],
      globalForeignTickDataOptions: ['buyPrice'],
    })
    container.UpdateLastData([minute('2359', 7.2)])
    container.UpdateLastData([minute('0001', 7.3, 20261226)])
    container.UpdateLastData([minute('2358', 7.4)])
    expect(container.SourceData!.Data.map(({ Close }) => Close)).toEqual([7.2, 7.3])
  })

  // Both times become the number 1432. The chart of today reads it as 14 minutes and 32 seconds
  // past midnight, the one of several days as 14:32 with a date.
  test.each([
    ['国际外汇Tick图', '001432', '00:14:32'],
    ['国际外汇历史Tick图', '1432', '2026-12-25 14:32'],
  ])('the cursor of a %s reads %s as %s', (type, time, text) => {
    const container = open<GlobalForeignTickChartContainer>(type, {
      data: [item(0, { time, date: 20261225 })],
      globalForeignTickDataOptions: ['buyPrice'],
    })
    const format = container.ChartCorssCursor!.StringFormatX
    format.Value = 0
    format.Operator()
    expect(format.Text).toBe(text)
  })
})

describe('several lines', () => {
  const both = [
    { id: 'dealPrice', isShow: true },
    { id: 'buyPrice', isShow: true },
  ]
  const openLines = (data: TickItem[], MultiTickDataOptions: object[] = both, more = {}) =>
    open<MultiTickChartContainer>('外汇Tick图', { data, MultiTickDataOptions, ...more })
  // Has no buying price, so the second line of both has a gap at such a tick.
  const deal = (i: number, dealPrice = 7.1): TickItem => ({
    time: timeAt(i),
    date: 20261225,
    dealPrice,
  })

  // The second tick has no deal price and keeps 7.1 from the first. With the deal line hidden, the
  // buying price leads: the first tick has none and nothing comes before it, so its Close is
  // undefined.
  test('a point without the first shown line stands at the last price of it', () => {
    const data = [deal(0), { time: timeAt(1), date: 20261225, buyPrice: 7.2 }]
    const closes = (options: object[]) =>
      openLines(data, options).SourceData!.Data.map(({ Close }) => Close)
    expect(closes(both)).toEqual([7.1, 7.1])
    expect(closes([{ id: 'dealPrice', isShow: false }, both[1]!])).toEqual([undefined, 7.2])
  })

  test("a day's only price is a dot, since it makes no line", () => {
    // Stubbed again to get hold of the counts of canvas calls.
    const calls = stubCanvas()
    const container = openLines([deal(0)])
    container.DrawStart()
    expect(calls.get('arc')).toBeGreaterThan(0)
    container.UpdateLastData([deal(1)])
    // Forgets the dot of the first drawing, so that only the drawing with two ticks is counted.
    calls.clear()
    container.DrawStart()
    expect(calls.has('arc')).toBe(false)
  })

  test('the axis has room for the minutes that are left', () => {
    // The ticks run from number 101 to 600, which is 1,800 seconds after 10:00. 500 slots for
    // ticks, 60 for the minutes until 11:30 and 120 for the afternoon make 680.
    const data = Array.from({ length: 500 }, (_, i) => deal(i - 499 + 600))
    // The newest one is of 10:30: an hour of the morning and the afternoon are left.
    expect(openLines(data).viewport).toMatchObject({ offset: 0, count: 680 })
  })

  test('a view of the whole day grows with the ticks, also after the user zoomed in and out', () => {
    const ticks = Array.from({ length: 500 }, (_, i) => deal(i))
    const container = openLines(ticks.slice(0, 100))
    const zoomed = vi.fn()
    container.AddEventCallback({ event: EVENT.ON_TICK_ZOOM, callback: zoomed })
    // The first step out undoes the step in, and one more must not take the view beyond the whole
    // day.
    for (const direction of ['UPARROW', 'DOWNARROW', 'DOWNARROW']) container.ZoomTick(direction)
    container.UpdateLastData(ticks.slice(100))
    expect(container.viewport.count).toBeGreaterThan(500)
    // The last zoom event goes into a new packet as the view to restore. It was fired with 100
    // ticks loaded, so a fixed number of slots from then would be too small for 500.
    expect(openLines(ticks, both, zoomed.mock.lastCall![0]).viewport.count).toBeGreaterThan(500)
  })

  // Neither tick has a yclose of its own, so both the loaded and the added one fall back to the 7
  // of the packet.
  test('points compare with the reference of their packet', () => {
    const container = openLines([deal(0)])
    container.UpdateLastData([deal(1)])
    expect(container.SourceData!.Data).toMatchObject([{ YClose: 7 }, { YClose: 7 }])
  })

  // The whole day keeps its offset of 0 and gets more slots. A view that begins at 120 moves by
  // the one tick that was added and keeps its 50 slots.
  test('a view that the user moved goes on with the ticks', () => {
    const data = Array.from({ length: 300 }, (_, i) => deal(i))
    const whole = openLines(data)
    whole.UpdateLastData([deal(300)])
    expect(whole.viewport.offset).toBe(0)
    const moved = openLines(data, both, { XPointCount: 50, DataOffset: 120 })
    moved.UpdateLastData([deal(300)])
    expect(moved.viewport).toMatchObject({ offset: 121, count: 50 })
  })

  test('over several days a second is replaced by its later prices, which take its extremes along', () => {
    const data = [{ ...deal(0, 7.2), date: 20261224 }, deal(0, 7.1), deal(1, 7.9)]
    const container = open<MultiTickChartContainer>('外汇历史Tick图', {
      data,
      MultiTickDataOptions: both,
    })
    const line = container.ChartPaint[0]!
    expect(line.GetMaxMin()).toEqual({ Max: 7.9, Min: 7.1 })
    // The first tick replaces 7.9, the second is appended, and the third is earlier than the
    // newest and is dropped. The 7.9 must vanish from the maximum too, which works because the
    // newest value is not yet among the settled extremes.
    container.UpdateLastData([deal(1, 7.3), deal(2, 7), deal(0, 9)])
    container.DrawStart()
    expect([...(line.Data!.Data as Float64Array)]).toEqual([7.2, 7.1, 7.3, 7])
    expect(line.GetMaxMin()).toEqual({ Max: 7.3, Min: 7 })
    // One label for each date, at its first point: 24 December at 0 and 25 December at 1.
    expect(container.Frame.main.VerticalInfo.map(({ Value }) => Value)).toEqual([0, 1])
  })

  // Two points share the second 10:00:03, and the cross is held on the later one, index 2. Four
  // points of the day before move it to 6; finding the moment by its time alone could end at 5,
  // the other point of that second.
  test('a day more leaves the cross at its moment', () => {
    const today = [deal(0), deal(1), deal(1), deal(2)]
    const before = today.map((item) => ({ ...item, date: 20261224 }))
    const packet = (data: TickItem[]) => ({ data, MultiTickDataOptions: both })
    const container = open<MultiTickChartContainer>('外汇历史Tick图', packet(today))
    container.cursor.hold(2)
    container.SetData(packet([...before, ...today]) as never)
    expect(container.cursorDataIndex).toBe(6)
  })

  // The deal price of 7.4 sets the top of the axis while its line is shown. When it is hidden,
  // only the 7.1 of the buying line is left, and the top has to come down below 7.2.
  test('the price axis follows the lines that are shown', () => {
    const data = [deal(0, 7.4), { time: timeAt(1), date: 20261225, buyPrice: 7.1 }]
    const container = openLines(data)
    container.SetSplitType(2)
    container.DrawStart()
    expect(container.Frame.main.HorizontalMax).toBeGreaterThanOrEqual(7.4)
    container.UpdateChartPaintByDataOptions([{ id: 'dealPrice', isShow: false }, both[1]!])
    container.DrawStart()
    expect(container.Frame.main.HorizontalMax).toBeLessThan(7.2)
  })
})
