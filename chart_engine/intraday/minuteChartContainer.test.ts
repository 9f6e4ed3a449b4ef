// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { paintOrder } from '../container/paintOrder'
import { REDaror } from '../facade/redaror'
import { callAuction, minuteDay } from '../samples/minuteDays'
import { REDAROR_EVENT_ID as EVENT, type ChartOption, type MinuteDayPacket } from '../types'
import type { MinuteChartContainer } from './minuteChartContainer'
import { BuildMinuteCoordinate } from './minuteCoordinate'

const morning = [{ open_time: 930, close_time: 1130 }]
/**
 * Two hours and two hours give 240 minutes, and 241 points with the opening itself; the morning
 * alone gives 121. The tests below count on these numbers.
 */
const shares = [...morning, { open_time: 1300, close_time: 1500 }]

/** A drawing context that takes every call and measures nothing. */
const pen = new Proxy(
  {},
  {
    // What is assigned to the pen comes first, so a test can put a spy in place with
    // `Object.assign`. The pen is shared, so such a spy stays for the tests that follow.
    // `measureText` must answer an object, as its width is read.
    get: (target, name) =>
      Reflect.get(target, name) ?? (name === 'measureText' ? () => ({ width: 10 }) : () => {}),
  },
)

/**
 * The chart opened last. `press` and the cleanup reach it through this variable, so `open` has to
 * come before them.
 */
let chart: REDaror

beforeEach(() => {
  // Frames run on the fake clock, so a test decides when a pending repaint happens by advancing
  // it.
  vi.useFakeTimers()
  HTMLCanvasElement.prototype.getContext = (() => pen) as never
})
afterEach(() => {
  // The chart goes while the fake clock still stands, as its timers were made there.
  chart.REDarorContainer?.dispose()
  vi.useRealTimers()
})

/**
 * Opens a chart whose plot is easy to reckon with: 860 pixels less 30 on each side leave 800, from
 * x = 30 to x = 830. The option goes in before the data, because the windows have to exist when
 * the points are bound to them.
 */
function open(packets: MinuteDayPacket[], option: Partial<ChartOption> = {}, sections = shares) {
  const host = document.createElement('div')
  host.style.width = '860px'
  host.style.height = '400px'
  document.body.append(host)
  chart = REDaror.Init(host)
  const Border = { Left: 30, Right: 30, Top: 30, Bottom: 20 }
  chart.SetOption({ Type: '分钟走势图', Symbol: packets[0]!.symbol, Border, ...option })
  chart.SetData(packets, sections, BuildMinuteCoordinate(sections))
  return chart.REDarorContainer as unknown as MinuteChartContainer
}

/**
 * A day of the two usual sections; `minutes` cuts it short, as for a day that still runs.
 */
const day = (more: Partial<MinuteDayPacket> = {}, minutes?: number) =>
  minuteDay({ sections: shares, minutes }, more)

/**
 * Lists the windows from top to bottom. One without an indicator appears as its number, so price
 * and volume read 0 and 1, and an empty indicator window reads as its number too.
 */
const names = (container: MinuteChartContainer) =>
  container.Frame.SubFrame.map((_item, i) => container.WindowIndex[i]?.Name ?? i)

/** Presses keys, a frame apart; answers the point at which the cross stands after each, if there is one. */
const press = (...keys: string[]) =>
  keys.map((key) => {
    const container = chart.REDarorContainer!
    container.OnKeyDown(new KeyboardEvent('keydown', { key }))
    // The time passes before the cross is read, so that each key finds the work of the one before
    // it done.
    vi.advanceTimersByTime(100)
    return container.ChartCorssCursor!.Status === 1 ? container.cursorDataIndex : undefined
  })

test.each<[string, MinuteDayPacket, key: string, points: number[]]>([
  ['the opening', day({}, 100), 'ArrowRight', [0, 1, 2]],
  ['the close', day(), 'ArrowLeft', [240, 239, 238]],
  ['the upper limit', minuteDay({ sections: shares, limitUp: true }), 'ArrowLeft', [240, 239, 238]],
])('the arrows leave %s, which lies on the edge', (_name, packet, key, points) => {
  open([packet]).DrawStart()
  // The first press only brings the cross to the edge and the next two move it, so three presses
  // give 0, 1, 2 or 240, 239, 238.
  expect(press(key, key, key)).toEqual(points)
})

test('the price lies above its average', () => {
  const drawn = paintOrder(open([day()])).map(({ Name }) => Name)
  // What is painted later covers what came earlier, so the price has to follow its average here,
  // although it comes first in `ChartPaint`.
  expect(drawn).toEqual(['Minute-Average-Line', 'Minute-Line', 'Minute-Vol-Bar'])
})

test('a previous close of 0 gives an axis of prices alone', () => {
  const container = open([day({ yclose: 0 })])
  container.DrawStart()
  const { HorizontalMin, HorizontalInfo } = container.Frame.main
  // With 0 taken as a real base, the axis would be centred on it and reach far below the prices of
  // about 10.
  expect(HorizontalMin).toBeGreaterThan(9)
  // Labels of digits, points and commas only: a percentage would need a previous close to compare
  // with.
  expect(HorizontalInfo.flatMap(({ Message }) => Message).join()).toMatch(/^[\d.,]+$/)
})

// The average is cut off only if both conditions hold: the last section ends at 15:30, and the
// share is of the kind that trades on after the close. Hence the third section and the code
// 688981.
test.each([false, true])('the average ends with the close (in ticks: %s)', (isTick) => {
  const sections = [...shares, { open_time: 1505, close_time: 1530 }]
  const stockCodeKey = { prod_code: '688981', finance_mic: 'XSHG', hq_type_code: 'KSH' }
  // Times of trades carry seconds. 15:00:02 still belongs to the minute of the close and keeps its
  // average, while 15:06:02 lies behind it.
  const seconds = isTick ? '02' : ''
  const minute = ['1459', '1500', '1506'].map((time) => ({
    time: time + seconds,
    price: 10,
    Close: 10,
    avprice: 9.9,
  }))
  const container = open([{ ...day(), stockCodeKey, isTick, minute }], {}, sections)
  expect([...container.averageLine.Data!.Data]).toEqual([9.9, 9.9, NaN])
})

test('a running day keeps room for the minutes to come', () => {
  const container = open([day({}, 100)])
  // 100 minutes after the opening there are 101 points, but the view spans the 241 of the full
  // day, so the line ends before the right edge.
  expect(container.viewport).toMatchObject({ offset: 0, count: 241 })
  expect(container.GetChartStatus()).toEqual({ Minute: { Count: 101, Offset: 0, PageSize: 241 } })
  expect(container.Frame.GetXFromIndex(0)).toBe(30)
  expect(container.Frame.GetXFromIndex(240)).toBe(830)
  // x = 430 is the middle of 30 and 830, and so the middle of 0 and 240.
  expect(container.Frame.GetXData(430)).toBe(120)
})

test('days stand side by side, each as wide as it was long', () => {
  // The packets go in newest first, with the dates 28, 27 and 26 and the previous closes 10, 11
  // and 12. The short day is the middle one.
  const days = [shares, morning, shares].map((sections, i) =>
    minuteDay({ sections, date: 20240628 - i, yclose: 10 + i }),
  )
  const container = open(days, { DayCount: 3 })
  expect(container.viewport.count).toBe(241 + 121 + 241)
  expect(container.subject.days.map(({ count }) => count)).toEqual([241, 121, 241])
  // The points run the other way, from the oldest day on, while the base is the previous close of
  // the newest day.
  expect(container.SourceData!.Data[0]!.Date).toBe(20240626)
  expect(container.subject).toMatchObject({ base: 10, hasDates: true })

  // Eleven days are more than the chart takes, so the call changes nothing, not even with packets
  // in hand.
  container.ChangeDayCount(11, days)
  expect(container.DayCount).toBe(3)
  expect(container.SetVisibleDateRange('2024-06-27', 20240627)).toBe(true)
  // The 27th begins behind the 241 points of the 26th and has 121 of its own. The range is given
  // once as text and once as a number, and both forms must lead there.
  expect(container.viewport).toMatchObject({ offset: 241, count: 121 })
  expect(container.SetVisibleDateRange(20250101, 20250102)).toBe(false)
})

test('a day more leaves the cross at its minute', () => {
  const container = open([day()])
  press('ArrowLeft', 'ArrowLeft')
  const { Date, Time } = container.cursorRecord!
  // Without packets only the number of days changes; the load that follows brings the points.
  container.ChangeDayCount(2)
  container.SetData([day(), day({ date: 20240627 })])
  // The older day moves in before the one on screen, so the index of the cross has to change if
  // its date and time are to stay.
  expect(container.cursorRecord).toMatchObject({ Date, Time })
})

test('the price axis is centred on the previous close and holds the limits when asked to', () => {
  const container = open([day()])
  container.DrawStart()
  const { main } = container.Frame
  expect((main.HorizontalMax + main.HorizontalMin) / 2).toBeCloseTo(10)
  // Five lines, with the previous close in the middle as the one of another type.
  expect(main.HorizontalInfo.map(({ LineType }) => LineType)).toEqual([1, 1, 2, 1, 1])

  container.SetSplitType(1)
  container.DrawStart()
  // 10% around the previous close of 10.
  expect([main.HorizontalMin, main.HorizontalMax]).toEqual([9, 11])
})

describe('windows', () => {
  test('an indicator comes back below price and volume, whatever window is named', () => {
    const container = open([day()], { Windows: [{ Index: 'MACD' }] })
    expect(names(container)).toEqual([0, 1, 'MACD'])
    // The indicator stands in window 2, below price (0) and volume (1), which can't be removed.
    container.RemoveIndexWindow(2)
    expect(names(container)).toEqual([0, 1])
    container.ChangeIndex(0, 'BOLL')
    // Window 0 is named, but the price stays there and the indicator gets a new window at the end.
    expect(names(container)).toEqual([0, 1, 'BOLL'])
    expect(container.WindowIndex[2]!.OutVar).toHaveLength(3)
  })

  test('one for each indicator of the option; an unknown one leaves its window empty', () => {
    const Windows = [{ Index: 'KDJ' }, { Index: 'nobody' }]
    expect(names(open([day()], { Windows }))).toEqual([0, 1, 'KDJ', 3])
    const container = open([day()], { Windows, MinuteLine: { IsShowVolBar: 0 } })
    // Without a volume window the indicators move up by one; the unknown one still takes its place
    // and reads as 2.
    expect(names(container)).toEqual([0, 'KDJ', 2])
  })

  test('the title of an indicator opens the settings of intraday charts', () => {
    const container = open([day()], { Windows: [{ Index: 'MACD' }] })
    const opened = vi.fn()
    container.AddEventCallback({ event: EVENT.ON_DBCLICK_TREND_INDEXTITLE, callback: opened })
    // Five pixels below the top edge of the third window lies its title, which is what the double
    // click has to hit.
    const clientY = container.Frame.SubFrame[2]!.Frame.ChartBorder.Top + 5
    chart.CanvasElement.dispatchEvent(new MouseEvent('dblclick', { clientX: 100, clientY }))
    expect(opened.mock.calls[0]).toMatchObject([2, [{ Name: 'DIF' }, { Name: 'DEA' }], {}, 'MACD'])
  })

  test('the volume window goes and comes with the volume', () => {
    const container = open([day()], { Windows: [{ Index: 'KDJ' }] })
    // One point with volume or turnover would be enough to keep the window, so both are set to 0
    // in all of them.
    const empty = day().minute!.map((item) => ({ ...item, vol: 0, amount: 0 }))
    container.SetData([day({ minute: empty })])
    expect(names(container)).toEqual([0, 'KDJ'])
    container.UpdateLastData([day()])
    // The window returns to its old place between price and indicator, not at the end.
    expect(names(container)).toEqual([0, 1, 'KDJ'])
    // Painting once more shows that the window that came back can be drawn.
    container.DrawStart()
  })

  test('open interest that stands still reads otherwise on each line', () => {
    // The same number at each minute leaves the axis without a spread of its own. The chart has to
    // be one of a future and of minutes, as open interest is not bound otherwise.
    const minute = day().minute!.map((item) => ({ ...item, position: 24_400 }))
    const future = { prod_code: 'PP2711', finance_mic: 'XDCE', hq_type_code: 'FC.PETR' }
    const container = open([day({ symbol: 'PP2711.XDCE', stockCodeKey: future, minute })])
    container.DrawStart()
    const held = container.Frame.SubFrame[1]!.Frame.HorizontalInfo.map(({ Message }) => Message[1])
    expect(held.length).toBeGreaterThan(1)
    // Labels that were rounded to the same text would shrink the set below the number of lines.
    expect(new Set(held).size).toBe(held.length)
  })

  test('trades leave no room for an indicator', () => {
    const container = open([day()], { Windows: [{ Index: 'KDJ' }] })
    container.SetData([day({ isTick: true })])
    expect(names(container)).toEqual([0, 1])
  })
})

describe('a chart of trades', () => {
  // One trade a second at a price of 10. `more` can add the view that a packet asks for:
  // `XPointCount` trades from `DataOffset` on.
  const ticks = (count: number, more: Partial<MinuteDayPacket> = {}) =>
    day({
      isTick: true,
      minute: Array.from({ length: count }, (_, i) => ({ time: 93000 + i, price: 10, Close: 10 })),
      ...more,
    })

  test('a pointer that rests over it points at the trades that come to lie there', () => {
    const container = open([ticks(4)])
    container.OnMouseMove(430, 100)
    container.SetData([ticks(250)])
    vi.advanceTimersByTime(100)
    const resting = container.cursorDataIndex
    container.OnMouseMove(430, 100)
    // The mouse moves to the very same place, so the cross must already point at the trade that
    // this move finds. An index kept from the four trades would point at another one.
    expect(resting).toBe(container.cursorDataIndex)
  })

  test('a scrolled view moves by the number of new trades, and tells so', () => {
    const container = open([ticks(250, { XPointCount: 100, DataOffset: 100 })])
    const zoomed = vi.fn()
    container.AddEventCallback({ event: EVENT.ON_TICK_ZOOM, callback: zoomed })
    const push = (count: number) =>
      container.UpdateLastData([ticks(count, { XPointCount: 100, DataOffset: 100 })])
    // The same 250 trades again: nothing moved, so nobody is told.
    push(250)
    expect(zoomed).not.toHaveBeenCalled()
    push(253)
    expect(zoomed).toHaveBeenCalledExactlyOnceWith({ XPointCount: 100, DataOffset: 103 })
    // Three trades more shift the view from 100 to 103. The packet still asks for an offset of
    // 100, which must not pull the view back.
    expect(container.viewport).toMatchObject({ offset: 103, count: 100 })
  })

  test('a day that grows in its own packet has the points of one that was read whole', () => {
    const packet = ticks(20)
    const container = open([packet])
    const added = [
      { time: 93020, price: 11, Close: 11 },
      { time: 93021, price: 0, Close: 0 },
    ]
    // The list is replaced inside the same packet object, because the chart knows a grown day by
    // that object and reads only its new trades.
    packet.minute = [...packet.minute!, ...added]
    container.UpdateLastData([packet])
    // A new chart reads the copy from its start. Both ways must give the trade without a price the
    // 11 of the one before it.
    expect(container.SourceData!.Data).toEqual(open([{ ...packet }]).SourceData!.Data)
  })

  test('a view from the first trade on stays there', () => {
    const container = open([ticks(250, { XPointCount: 100 })])
    container.UpdateLastData([ticks(260, { XPointCount: 100 })])
    // A view that begins at the first trade doesn't follow the new ones, unlike one that was
    // scrolled.
    expect(container.viewport).toMatchObject({ offset: 0, count: 100 })
    container.ZoomTick('UPARROW')
    expect(container.viewport.count).toBe(50)
  })

  test('a view of the whole day grows with the trades, also after the user zoomed in and out', () => {
    const container = open([ticks(250)])
    const zoomed = vi.fn()
    container.AddEventCallback({ event: EVENT.ON_TICK_ZOOM, callback: zoomed })
    for (const direction of ['UPARROW', 'DOWNARROW', 'DOWNARROW']) container.ZoomTick(direction)
    // The packet brings back what the last zoom event told, as a page would that stores it. After
    // zooming out to all, this must not pin the view to the 250 trades of that moment.
    container.UpdateLastData([ticks(900, zoomed.mock.lastCall![0])])
    expect(container.viewport.count).toBeGreaterThan(900)
  })
})

describe('the call auction', () => {
  test('is shown for one day of a Shanghai or Shenzhen share alone', () => {
    const before = callAuction(10)
    const option = { IsShowBeforeData: true }
    // 600 seconds of the auction and the 241 points of the day.
    expect(open([day({ before })], option).viewport.count).toBe(841)
    expect(open([day({ before, symbol: '00700.XHKG' })], option).IsBeforeData).toBe(false)
    const container = open([day({ before }), day({ before, date: 20240627 })], {
      ...option,
      DayCount: 2,
    })
    // Both packets have an auction, but several days are shown without one.
    expect(container.IsBeforeData).toBe(false)
  })

  test('has a width of its own, and the arrows go from trade to trade', () => {
    // The points of the auction are seconds from 09:15 on, so these trades stand at 10, 11 and 40.
    const before = [10, 11, 40].map((second): [string, number, number] => [
      `0915${second}`,
      10,
      500,
    ])
    const container = open([day({ before })], { IsShowBeforeData: true })
    container.SetCallAuctionSize(0.25)
    // A quarter of the 800 pixels goes to the auction, and the first minute, point 600, stands
    // right behind it at 230. The other 240 minutes share the remaining 600 pixels.
    expect(container.Frame.GetXFromIndex(600)).toBe(30 + 200)
    expect(container.Frame.GetXData(230)).toBe(600)
    expect(container.Frame.GetXFromIndex(840)).toBe(830)

    const right = 'ArrowRight'
    // The first press places the cross on point 0. From 40, the last trade, the next one leads to
    // the first minute, and the arrow back returns to that trade.
    expect(press(right, right, right, right, right, 'ArrowLeft')).toEqual([0, 10, 11, 40, 600, 40])
  })

  test('keeps its area where a packet tells nothing of it', () => {
    const container = open([day()], { IsShowBeforeData: true })
    // The last point must still reach the right edge, with the empty auction counted in.
    expect(container.Frame.GetXFromIndex(container.mainLength - 1)).toBe(830)
  })
})

test('the wheel is left to the page', () => {
  open([day()])
  // Only a cancelable event can show that nobody prevented it.
  const wheel = new WheelEvent('wheel', { deltaY: 1, cancelable: true })
  chart.CanvasElement.dispatchEvent(wheel)
  expect(wheel.defaultPrevented).toBe(false)
})

describe('overlaid securities', () => {
  const other = (more: Partial<MinuteDayPacket> = {}) =>
    day({ symbol: '600036.XSHG', name: '招商银行', yclose: 40, ...more })

  test('stand where their change would be', () => {
    const container = open([day()])
    // 44 is 10% above the overlay's previous close of 40, so on an axis around 10 it stands at 11.
    // The minute after it has no price and stays NaN.
    const minute = [{ time: '0930', price: 44, Close: 44 }]
    expect(container.OverlaySymbol('600036.XSHG', {}, [other({ minute })])).toBe(true)
    const [overlay] = container.OverlayChartPaint
    expect((overlay!.Data as { Data: Float64Array }).Data.slice(0, 2)).toEqual(
      new Float64Array([11, NaN]),
    )
    expect(overlay).toMatchObject({ Title: '招商银行', Status: 3 })
  })

  test('stand at their own times, where their market opens later', () => {
    const container = open([day()])
    const minute = [{ time: '0932', price: 44, Close: 44 }]
    container.OverlaySymbol('600036.XSHG', {}, [other({ minute })])
    const { Data } = container.OverlayChartPaint[0]!.Data as { Data: Float64Array }
    // The first price belongs to 09:32, so two empty points come before it; filling from the left
    // would put it at 09:30.
    expect(Data.slice(0, 4)).toEqual(new Float64Array([NaN, NaN, 11, NaN]))
  })

  test('meet by the calendar where one market counts an evening to the next day and another one does not', () => {
    const at = (date: number, time: string, price: number) => ({ date, time, price, Close: price })
    // The main packet holds the evening of the 27th under the 28th, while the overlay has it in
    // the packet of the 27th itself. Points meet by their own date and time: 40 at 21:00 becomes
    // 10, and 44 the next morning becomes 11.
    const main = [at(20240627, '2100', 10), at(20240628, '0100', 10), at(20240628, '0900', 10)]
    const container = open([day({ minute: main })])
    container.OverlaySymbol('600036.XSHG', {}, [
      other({ date: 20240628, minute: [at(20240628, '0900', 44)] }),
      other({ date: 20240627, minute: [at(20240627, '0900', 36), at(20240627, '2100', 40)] }),
    ])
    const { Data } = container.OverlayChartPaint[0]!.Data as { Data: Float64Array }
    // The last price stands while the overlay's own market pauses.
    expect([...Data]).toEqual([10, 10, 11])
  })

  test('name their newest price in the title, also when their market closes earlier', () => {
    const fillText = vi.fn()
    Object.assign(pen, { fillText })
    const container = open([day()])
    const minute = [{ time: '0930', price: 44, Close: 44 }]
    container.OverlaySymbol('600036.XSHG', {}, [other({ minute })])
    container.DrawStart()
    // The title gives the overlay's own price of 44, not the 11 at which the line is drawn, and it
    // does so although the day's later minutes are empty.
    expect(fillText.mock.calls.map(([text]) => text)).toContain('招商银行 : 44.00')
  })

  test('are not seen beside another day, and leave the axis to the main prices', () => {
    const container = open([day()])
    container.OverlaySymbol('600036.XSHG', {}, [other()])
    chart.SetData([day({ date: 20240701 })], shares, BuildMinuteCoordinate(shares))
    container.DrawStart()
    // The overlay's packet is of another date, so its line is taken away instead of being laid
    // over a day to which it doesn't belong.
    expect(container.OverlayChartPaint[0]!.Data).toBeNull()
    expect(container.Frame.main.HorizontalMax).toBeLessThan(12)
  })

  test('have a menu on their line, which takes them off', () => {
    const container = open([day()])
    container.OverlaySymbol('600036.XSHG', {}, [other()])
    container.DrawStart()
    const removed = vi.fn()
    container.AddEventCallback({ event: EVENT.ON_OVERLAY_DEL, callback: removed })
    const { Data } = container.OverlayChartPaint[0]!.Data as { Data: Float64Array }
    // The click has to land on the line, so its place is worked out from point 120 and the value
    // there. That needs the axis, which `DrawStart` has set up before.
    const clientX = container.Frame.GetXFromIndex(120)
    const clientY = container.Frame.GetYFromData(Data[120]!)
    chart.CanvasElement.dispatchEvent(new MouseEvent('contextmenu', { clientX, clientY }))
    chart.DivElement.querySelector<HTMLElement>('.rightMenus-del-overlay')!.click()
    expect(removed).toHaveBeenCalledExactlyOnceWith('600036.XSHG')
  })

  test('keep their colours in another skin', () => {
    const container = open([day()])
    container.OverlaySymbol('600036.XSHG', { Color: 'teal' }, [other()])
    // A skin replaces the chart's own colours, but this one came from the caller and has to
    // survive.
    container.ReloadResource()
    expect(container.OverlayChartPaint).toMatchObject([{ Color: 'teal' }])
  })

  test('are there once each, in colours of their own', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const container = open([day()])
    container.priceLine.Color = 'main'
    expect(container.OverlaySymbol('A')).toBe(true)
    expect(container.OverlaySymbol('A')).toBe(false)
    expect(container.DeleteOverlaySymbol('B')).toBe(false)
    // One warning for the symbol that was there already and one for the symbol that was not.
    expect(warn).toHaveBeenCalledTimes(2)
    expect(container.DeleteOverlaySymbol('A')).toBe(true)
    // Packets that come too late find nobody.
    container.UpdateOverlayLastData([other({ symbol: 'A' })])
    // The update finds no overlay of that name and must not create one.
    expect(container.OverlayChartPaint).toEqual([])
  })
})

test('every load is told, and a chart that is gone leaves nothing behind', () => {
  const container = open([day()])
  const told = vi.fn()
  container.AddEventCallback({ event: EVENT.RECV_MINUTE_DATA, callback: told })
  container.UpdateLastData([day({ name: '新名' })])
  // The payload is the second argument; the registration comes before it.
  expect(told.mock.calls[0]![1]).toMatchObject({ Stock: { Name: '新名' } })
  container.dispose()
  // The fake clock counts what is pending, so a timer that outlived the chart would show here.
  expect(vi.getTimerCount()).toBe(0)
})

test('the option brings a supplied script, and remarks that fly', () => {
  const API = { Name: '倍数', Script: '倍数:CLOSE*N;', Args: [{ Name: 'N', Value: 2 }] }
  const ExtendChart = [{ Name: 'BarragePaint', BarrageList: [{ Text: '看多' }] }]
  const fillText = vi.fn()
  Object.assign(pen, { fillText })
  const container = open([day()], { Windows: [{ API }], ExtendChart })
  // Remarks are painted by the frames that run after loading, so time has to pass before their
  // text can be seen.
  vi.advanceTimersByTime(100)
  // The argument N = 2 has to reach the script, which gives twice the close of the first point.
  expect(container.WindowIndex[2]!.OutVar[0]!.values[0]).toBe(
    2 * container.SourceData!.Data[0]!.Close!,
  )
  expect(fillText.mock.calls.map(([text]) => text)).toContain('看多')
})
