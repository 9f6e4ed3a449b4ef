// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { REDaror } from '../facade/redaror'
import type { OverlayKLinePaint } from '../paint/overlayKLinePaint'
import { dailyPacket, olderPacket } from '../samples/dailyBars'
import { openChart, stubCanvas } from '../samples/testCanvas'
import type { DynamicChartTitlePainting } from '../title/indicatorTitle'
import { REDAROR_EVENT_ID as EVENT, type ChartOption, type KLineDataPacket } from '../types'
import type { KLineChartContainer } from './klineChartContainer'

/**
 * With IsApiPeriod the bars are shown as received, neither adjusted nor built into periods, so the
 * tests can count rows of the packet and bars of the chart alike. Tests that need built bars turn
 * it off. The three indicators stand in the windows 0, 1 and 2.
 */
const option: ChartOption = {
  Type: '历史K线图',
  Symbol: '600000.XSHG',
  Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'MACD' }],
  Border: { Right: 56, Bottom: 25 },
  DragDownload: { Day: { Enable: true }, Minute: { Enable: true } },
  IsApiPeriod: true,
}

/**
 * Shared by all tests. `packet` and `calls` are made anew before each one, so a test may change
 * the packet's rows in place.
 */
let facade: REDaror
let packet: KLineDataPacket
let calls: Map<string, number>

// The fake clock has to run before a chart is opened, as draws are put off by timers; a test
// brings them about by advancing the clock.
beforeEach(() => {
  vi.useFakeTimers()
  calls = stubCanvas()
  packet = dailyPacket(500)
})
// Disposing comes first, while the clock that holds the chart's timers is still in place.
afterEach(() => {
  facade.dispose()
  vi.useRealTimers()
})

/** 800 pixels for the bars: 160 of them at the usual zoom level. */
function open(more: Partial<ChartOption> = {}, data = packet): KLineChartContainer {
  // The options are merged at the top level only: a test that gives Windows replaces the whole
  // list.
  facade = openChart({ ...option, ...more })
  facade.SetData(data)
  return facade.REDarorContainer as unknown as KLineChartContainer
}

/**
 * Hears only what happens after it was called. Called after `open`, it misses the events of the
 * first history.
 */
const listen = (event: (typeof EVENT)[keyof typeof EVENT]) => {
  const callback = vi.fn()
  facade.AddEventCallback({ event, callback })
  return callback
}
/**
 * The Name is not always what an indicator is asked for by: MA6 reads MA here.
 */
const names = ({ WindowIndex }: KLineChartContainer) => WindowIndex.map((index) => index?.Name)
const press = (key: string) => facade.SetChartKeyDownEvent(new KeyboardEvent('keydown', { key }))

describe('a history', () => {
  test('shows its newest page; a shorter one begins at its first bar', () => {
    const chart = open()
    // 500 bars less the 160 of a page leave 340 in front of it.
    expect(chart.viewport).toMatchObject({ offset: 340, count: 160 })
    chart.CursorIndex = 100
    facade.SetData(dailyPacket(60))
    expect(chart.viewport.offset).toBe(0)
    // Position 100 would lie behind the 60 bars, so the cursor comes to rest on the last of them.
    expect(chart.cursorDataIndex).toBe(59)
  })

  test('without rows clears the chart and is reported all the same', () => {
    const chart = open()
    const received = listen(EVENT.RECV_HISTROY_DATA)
    facade.SetData({ ...packet, data: [] })
    expect(chart.HasData).toBe(false)
    expect(received.mock.calls[0]![1]).toMatchObject({ HistoryData: { length: 0 } })
  })

  test('begins at its first zoom level unless the number of bars is locked', () => {
    const chart = open()
    chart.SetZoomIndex(8)
    facade.SetData(packet)
    // The 8 that was set by hand is lost with the new history: an unlocked chart goes back to 12.
    expect(chart.ZoomIndex).toBe(12)
    chart.SetIsLockKlineCount(true, 8)
    facade.SetData(packet)
    expect(chart.ZoomIndex).toBe(8)
  })

  test('is built into longer periods, live bars included', () => {
    const chart = open({ IsApiPeriod: false })
    // The new period takes effect on the bars of the next history; with IsApiPeriod off, daily
    // rows are built into months.
    chart.ChangePeriod(2)
    facade.SetData(packet)
    const months = chart.mainLength
    expect(months).toBeLessThan(30)
    const last = packet.data!.at(-1)!
    // Fields 3 and 5 of a row are the high and the close. Replacing the last day builds the months
    // again from all days, so their number stays and only the newest one takes the close of 99.
    facade.UpdateLastData({ ...packet, data: [last.with(5, 99).with(3, 99)] }, true)
    expect(chart.mainLength).toBe(months)
    expect(chart.shownSeries!.Data.at(-1)!.Close).toBe(99)
  })
})

describe('live bars', () => {
  // A row holds the date, the previous close, open, high, low and close, in that order. The high
  // equals the close, so a close of 15 or more gives a consistent bar.
  const bar = (date: number, close: number) => [date, 15, 15, close, 15, close, 1e6, 1e7, null, 0]

  test('replace the newest one or follow it, and the view with them', () => {
    const chart = open()
    facade.UpdateLastData({ ...packet, data: [bar(20240628, 16)] }, true)
    expect([chart.mainLength, chart.viewport.offset]).toEqual([500, 340])
    // A following bar makes 501, and a view that ends at the newest bar moves on with it, from 340
    // to 341.
    facade.UpdateLastData({ ...packet, data: [bar(20240701, 16)] }, false)
    expect([chart.mainLength, chart.viewport.offset]).toEqual([501, 341])

    // Once the view has been moved away from the newest bar, another live bar leaves its offset
    // alone.
    chart.DataMove(400, false)
    const { offset } = chart.viewport
    facade.UpdateLastData({ ...packet, data: [bar(20240702, 16)] }, false)
    expect(chart.viewport.offset).toBe(offset)
  })

  test('leave a cross on a day where it is', () => {
    const chart = open()
    chart.ChartCorssCursor!.Status = 1
    chart.LastPoint = { X: 500, Y: 77 }
    const { CursorIndex } = chart
    // The view moves on by one bar here, but the cross is held by its place on the screen and not
    // by its bar.
    facade.UpdateLastData({ ...packet, data: [bar(20240701, 16)] }, false)
    expect([chart.CursorIndex, chart.LastPoint]).toEqual([CursorIndex, { X: 500, Y: 77 }])
  })

  test('the first one of an empty history brings grid and axes', () => {
    const chart = open({}, { ...packet, data: [] })
    facade.UpdateLastData({ ...packet, data: packet.data!.slice(-1) }, false)
    expect([chart.mainLength, chart.HasData]).toEqual([1, true])
  })

  test('a new high is written anew, also where the scale stays', () => {
    const chart = open()
    // A fixed scale from 0 to 200 rules out that a changed scale is what causes the whole draw;
    // only the text of the high is left as a reason.
    chart.WindowIndex[0]!.YSpecificMaxMin = { Max: 200, Min: 0 }
    const tickTo = (high: number) => {
      facade.UpdateLastData({ ...packet, data: [packet.data!.at(-1)!.with(3, high)] }, true)
      vi.advanceTimersByTime(100)
    }
    // The first tick raises the high to 98 and the second repeats it, so that every draw this
    // brings about is over before listening begins.
    for (const high of [98, 98]) tickTo(high)
    const drawnWhole = listen(EVENT.ON_KLINE_FRAME_FINISH)
    tickTo(98)
    expect(drawnWhole).not.toHaveBeenCalled()
    tickTo(99)
    expect(drawnWhole).toHaveBeenCalledOnce()
  })

  test('bring the mark of an event that had no bar yet', () => {
    // Takes the newest bar out of the history and dates the event on it. The event then lies after
    // the last bar and has no slot, until the live bar adds one at the end.
    const [today] = packet.data!.splice(-1)
    packet.exrightsList = [[today![0]!, 0, 0, 0, 0.3]]
    const chart = open()
    expect(chart.exrights.data.filter(Boolean)).toEqual([])
    facade.UpdateLastData({ ...packet, data: [today!] }, false)
    expect(chart.exrights.data.at(-1)).toEqual(packet.exrightsList)
  })

  test('without a row change nothing', () => {
    const chart = open()
    // A replacing merge reads the first row of the packet, so a packet without rows must be
    // stopped before it gets there.
    facade.UpdateLastData({ ...packet, data: [] }, true)
    expect(chart.shownSeries!.Data.at(-1)!.Date).toBe(20240628)
  })

  test('ten in a row give one draw', () => {
    open()
    // Lets the draws of opening pass, so that only those of the updates are counted.
    vi.advanceTimersByTime(100)
    const drawn = listen(EVENT.CHART_STATUS)
    // Ten updates 2 ms apart all fall into the wait for one draw; the 30 ms after them let it run.
    for (let i = 0; i < 10; i++) {
      facade.UpdateLastData({ ...packet, data: [bar(20240628, 15 + i / 100)] }, true)
      vi.advanceTimersByTime(2)
    }
    vi.advanceTimersByTime(30)
    expect(drawn).toHaveBeenCalledTimes(1)
  })
})

describe('older bars', () => {
  test('are asked for once, near the oldest bar, and leave the view where it is', () => {
    const chart = open()
    const wanted = listen(EVENT.DOWNLOAD_NEWDATA)
    // One step goes from 340 to 240, still too far from the oldest bar to ask for more.
    chart.ChartOperator({ ID: 2, Step: 100 })
    expect(wanted).not.toHaveBeenCalled()
    // Several of these steps come near the oldest bar or stop at it, yet a request that is under
    // way is not repeated.
    for (let i = 0; i < 5; i++) chart.ChartOperator({ ID: 2, Step: 100 })
    expect(wanted).toHaveBeenCalledTimes(1)
    expect(chart.viewport.offset).toBe(0)

    const before = chart.shownSeries!.Data[0]!.Date
    facade.AppendData(olderPacket(packet, 300))
    // 300 bars in front shift every index by 300. The offset goes along, so the bar that stood at
    // the left edge still stands there.
    expect(chart.viewport.offset).toBe(300)
    expect(chart.shownSeries!.Data[300]!.Date).toBe(before)
    // Goes back to the beginning once more. The answer that came in between has made room for a
    // second request.
    chart.ChartOperator({ ID: 2, Step: 300 })
    expect(wanted).toHaveBeenCalledTimes(2)
  })

  test('an empty page is the end of it, until the next history', () => {
    const chart = open()
    facade.AppendData({ ...packet, data: [], hasGotAllData: true })
    expect(chart.HasDownloadedAllData).toBe(true)
    // After the end was reported a page is ignored, even one with rows; a new history lifts that.
    facade.AppendData(olderPacket(packet, 10))
    expect(chart.mainLength).toBe(500)
    facade.SetData(packet)
    facade.AppendData(olderPacket(packet, 10))
    expect(chart.mainLength).toBe(510)
  })

  test('a row on the oldest bar’s day only brings its previous close', () => {
    const chart = open()
    const oldest = packet.data![0]!
    // Field 1 is the previous close. The row has the date of the oldest bar, so it adds none.
    facade.AppendData({ ...packet, data: [oldest.with(1, 12.34)] })
    expect(chart.mainLength).toBe(500)
    expect(chart.shownSeries!.Data[0]!.YClose).toBe(12.34)
  })
})

describe('windows', () => {
  test('an indicator of the price goes to the main window, any other below it', () => {
    const chart = open()
    // The window that is asked for gives way to the kind of indicator: BOLL goes to window 0
    // instead of 2, and KDJ to window 1 instead of 0, where it replaces the volume. An unknown
    // name changes nothing, so MACD stays.
    chart.ChangeIndex(2, 'BOLL')
    chart.ChangeIndex(0, 'KDJ')
    chart.ChangeIndex(2, 'unknown')
    expect(names(chart)).toEqual(['BOLL', 'KDJ', 'MACD'])
  })

  test('one whose indicator has no values keeps no scale of the bars before', () => {
    const chart = open({ Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'DMA' }] })
    // Draws first, because the lines of the scale are worked out while drawing.
    const lines = () => (chart.DrawStart(), chart.Frame.SubFrame[2]!.Frame.HorizontalInfo.length)
    expect(lines()).toBeGreaterThan(0)
    // 20 bars are too few for a value of DMA; lines left over from the 500 bars would show a scale
    // that belongs to nothing.
    facade.SetData(dailyPacket(20))
    expect(lines()).toBe(0)
  })

  test.each([2, 4])('MACD has a decimal more than prices with %d', (px_precision) => {
    // Titles are one ahead of the windows, as the main window has two of them: TitlePaint[3]
    // belongs to window 2. Its three lines are those of MACD.
    const title = open({}, { ...packet, px_precision }).TitlePaint[3]
    expect(title).toMatchObject({ Data: Array(3).fill({ FloatPrecision: px_precision + 1 }) })
  })

  test.each(['MA6', 'BOLL', 'ENE', 'SAR', 'EXPMA', 'DKX'])(
    '%s is written as prices are',
    (Index) => {
      const chart = open({ Windows: [{ Index }] })
      // TitlePaint[1] is the indicator title of the main window, and 499 the index of the newest
      // bar.
      const [line] = (chart.TitlePaint[1] as DynamicChartTitlePainting).Data
      expect(line!.text(499, 4, chart.LanguageID)).toMatch(/^\d+\.\d{4}$/)
    },
  )

  test('the volume window goes and comes back at its place', () => {
    const chart = open()
    facade.SetData({ ...packet, showVolFrame: false })
    expect(names(chart)).toEqual(['MA', 'MACD'])
    facade.SetData(packet)
    expect(names(chart)).toEqual(['MA', 'VOL', 'MACD'])
    expect(chart.TitlePaint).toHaveLength(4)
    // With KDJ in place of the volume, hiding the volume finds nothing to remove. It goes by the
    // indicator and not by the number of the window.
    chart.ChangeIndex(1, 'KDJ')
    facade.SetData({ ...packet, showVolFrame: false })
    expect(names(chart)).toEqual(['MA', 'KDJ', 'MACD'])
  })

  test('as many as asked for; a short list of names repeats', () => {
    const chart = open()
    // Two names for four windows are taken in turn, from the first one again.
    chart.ChangeIndexWindowCount(4, ['MA6', 'VOL'])
    expect(names(chart)).toEqual(['MA', 'VOL', 'MA', 'VOL'])
    // A count of 0 is ignored; the four windows stay.
    chart.ChangeIndexWindowCount(0, ['MA6'])
    expect(names(chart)).toHaveLength(4)
    const shown = chart.Frame.SubFrame.map(({ Frame }) => Frame.XSplitOperator!.ShowText)
    // The time is written below the lowest window only, so this must be passed on whenever windows
    // come or go.
    expect(shown).toEqual([false, false, false, true])
  })

  test('an enlarged indicator takes the room of all, and gives it back', () => {
    const chart = open()
    const heights = () => {
      // Heights are laid out by a draw, and reading them without one would give those of the
      // windows before.
      chart.DrawStart()
      return chart.Frame.SubFrame.map(({ Frame }) => Frame.ChartBorder.GetHeight())
    }
    const before = heights()
    chart.DrawEnlargedIndex('MACD')
    expect(names(chart)).toEqual(['MA', 'MACD'])
    // The volume window is gone, and MACD has its height in addition to its own; the main window
    // keeps its size.
    expect(heights()).toEqual([before[0], before[1]! + before[2]!])
    chart.ResetEnlargedIndex(['MA6', 'VOL', 'MACD'], 2)
    expect(names(chart)).toEqual(['MA', 'VOL', 'MACD'])
    expect(heights()).toEqual(before)
    expect(chart.Frame.SubFrame[2]!.Frame.Selected).toBe(true)
  })

  test('the user’s parameters win over those of the definition', () => {
    const chart = open({
      IndexParams: { KDJ: { paramsList: [{ Name: 'N', Value: 5 }], stylesArgs: [] } },
    })
    chart.ChangeIndex(2, 'KDJ')
    expect(chart.WindowIndex[2]!.Arguments).toEqual([{ Name: 'N', Value: 5 }])
    chart.SetIndexParams(0, { paramsList: [{ Name: 'M1', Value: 3 }], stylesArgs: [] })
    // Parameters are kept under MA6, by which the indicator was asked for, and not under its Name,
    // MA.
    expect(chart.CustomIndexParamsData.has('MA6')).toBe(true)
  })

  test('parameters that were changed in another chart reach the windows that are shown', () => {
    const chart = open()
    const paramsList = [{ Name: 'SHORT', Value: 5 }]
    // The first argument names another indicator than the one whose parameters come; the shown
    // MACD takes them all the same.
    chart.UpdateIndexParams('MA6', { MACD: { paramsList, stylesArgs: [] } })
    expect(chart.WindowIndex[2]!.Arguments).toEqual(paramsList)
  })

  test('an indicator that stays keeps its window, with what it has computed', () => {
    const chart = open()
    const { OutVar } = chart.WindowIndex[2]!
    chart.ChangeIndexWindowCount(4, ['MA6', 'MACD', 'VOL', 'KDJ'])
    expect(names(chart)).toEqual(['MA', 'MACD', 'VOL', 'KDJ'])
    // Compares by identity: an indicator that was made anew would have equal values in another
    // array.
    expect(chart.WindowIndex[1]!.OutVar).toBe(OutVar)
    // The titles must follow the windows to their new numbers. The main window has two, hence the
    // double 0.
    expect(chart.TitlePaint.map((title) => title.Frame.Identify)).toEqual([0, 0, 1, 2, 3])
  })
})

describe('an overlaid security', () => {
  // Gives a new packet at each call, so no test sees rows that another call has changed.
  const other = () => ({ ...dailyPacket(100, 9), symbol: '000001.XSHE', name: '平安银行' })
  const overlays = ({ OverlayChartPaint }: KLineChartContainer) =>
    OverlayChartPaint as OverlayKLinePaint[]

  test('is laid onto the main bars from the newest one back, once for each symbol', () => {
    const chart = open()
    const bound = listen(EVENT.UPDATEOVERLAYDATA)
    expect(facade.OverlaySymbol('000001.XSHE', {}, other())).toBe(true)
    // Keeps the expected warning about the second, refused overlay out of the output.
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    expect(facade.OverlaySymbol('000001.XSHE', {}, other())).toBe(false)
    const [paint] = overlays(chart)
    expect(bound).toHaveBeenCalledExactlyOnceWith(paint)
    expect(paint!.Data!.length).toBe(100)

    // Both securities stand at one price where the overlay begins, 400 bars after the main one.
    chart.viewport.offset = 390
    const main = chart.shownSeries!.Data[400]!.Close!
    const own = paint!.Data!.Data[0]!.Close!
    // The view covers all 100 bars of the overlay, so its highest high decides. That is scaled by
    // the ratio of the two closes: a high of 12 with closes of 10 and 15 would give a Max of 18.
    const { Max, Min } = paint!.GetMaxMin()!
    expect(Max / main).toBeCloseTo(Math.max(...paint!.Data!.Data.map((b) => b.High!)) / own, 8)
    expect(Min).toBeLessThan(main)
  })

  test('follows its live bars, and stays in place when the main one gets a new bar', () => {
    const chart = open()
    facade.OverlaySymbol('000001.XSHE', {}, other())
    const [paint] = overlays(chart)
    const { Open } = paint!.Data!.Data.at(-1)!
    // The row has an open of 99, but a replaced bar keeps the open it had; close and high are
    // taken over.
    const row = [20240628, 1, 99, 99, 1, 50, 1, 1]
    facade.UpdateOverlayLastData({ ...other(), data: [row] }, true)
    expect(paint!.Data!.Data.at(-1)).toMatchObject({ Close: 50, High: 99, Open })

    facade.UpdateLastData({ ...packet, data: [row.with(0, 20240701)] }, false)
    expect(paint!.Data!.length).toBe(101)
    // The overlay has no row for the new day yet. A bar without volume at its last close, 50,
    // fills the place, so that both series still end together.
    expect(paint!.Data!.Data.at(-1)).toMatchObject({ Date: 20240701, Open: 50, Vol: 0 })
    facade.DeleteOverlaySymbol('000001.XSHE')
    expect(overlays(chart)).toEqual([])
  })

  test('changes the texts of the axis, not its direction', () => {
    const chart = open({ CoordinateType: 2 })
    const { main } = chart.Frame
    facade.OverlaySymbol('000001.XSHE', {}, other())
    // The frame holds the direction and the split operator the kind of texts. The overlay switches
    // only the texts to 1, and clearing it brings them back to 0.
    expect([main.CoordinateType, main.YSplitOperator!.CoordinateType]).toEqual([1, 1])
    facade.ClearOverlaySymbol()
    expect([main.CoordinateType, main.YSplitOperator!.CoordinateType]).toEqual([1, 0])
  })

  test('takes no rows of another security', () => {
    const chart = open()
    // Both overlays are there without data. The packet that follows finds its own by the symbol,
    // so the first one stays empty.
    for (const symbol of ['600519.XSHG', '000001.XSHE']) facade.OverlaySymbol(symbol)
    chart.RequestOverlayHistoryData(other())
    expect(overlays(chart).map(({ Data }) => Data?.length)).toEqual([undefined, 100])
  })

  test('keeps its percentages when the chart is turned back', () => {
    const chart = open({ CoordinateType: 2 })
    facade.OverlaySymbol('000001.XSHE', {}, other())
    facade.ChangeCoordinateType(0)
    const { main } = chart.Frame
    // The direction goes back to 0, while the texts stay at 1 because the overlay is still there.
    expect([main.CoordinateType, main.YSplitOperator!.CoordinateType]).toEqual([0, 1])
  })

  test('can cut the main bars to the time that both have', () => {
    const chart = open()
    facade.OverlaySymbol('000001.XSHE', {}, other())
    chart.dealOverlayDataAndMainData()
    const dates = (series: { Data: readonly { Date: number }[] } | null) =>
      series!.Data.map(({ Date }) => Date)
    // The overlay begins 400 bars after the main one, so 100 of the 500 bars are left.
    expect(dates(chart.shownSeries)).toHaveLength(100)
    expect(dates(chart.shownSeries)).toEqual(dates(overlays(chart)[0]!.Data))
  })

  test('is not seen beside bars of another period until its own come', () => {
    const chart = open()
    facade.OverlaySymbol('000001.XSHE', {}, other())
    chart.ChangePeriod(1)
    facade.SetData(dailyPacket(80))
    // The overlay still holds bars of the former period. Without a range it can't stretch the
    // scale in the meantime.
    expect(overlays(chart)[0]!.GetMaxMin()).toBeNull()
    chart.RequestOverlayHistoryData(other())
    expect(overlays(chart)[0]!.GetMaxMin()).not.toBeNull()
  })
})

describe('pointer and keys', () => {
  // The events bubble, so listeners on the elements above the target hear them too. The moves of a
  // drag are sent to the document, since the pointer may leave the canvas.
  const mouse = (type: string, clientX: number, clientY: number, target: EventTarget) =>
    target.dispatchEvent(new MouseEvent(type, { clientX, clientY, bubbles: true }))

  test('a move of the pointer draws nothing but its own layer', () => {
    open()
    // The first move brings the cross and may cause draws of its own; they are over before the
    // counting begins.
    mouse('mousemove', 300, 100, facade.CanvasElement)
    vi.advanceTimersByTime(100)
    const drawn = listen(EVENT.CHART_STATUS)
    calls.clear()
    for (let x = 300; x < 340; x++) mouse('mousemove', x, 100, facade.CanvasElement)
    vi.advanceTimersByTime(20)
    expect(drawn).not.toHaveBeenCalled()
    // 40 moves within one wait end in a single copy of the drawn chart, with the cross laid over
    // it.
    expect(calls.get('drawImage')).toBe(1)
    expect(calls.get('fillRect')).toBeLessThan(20)
  })

  test('a drag along the time axis scrolls, a short one does not', () => {
    const chart = open()
    mouse('mousedown', 300, 490, facade.CanvasElement)
    // Three pixels are still taken for a click with an unsteady hand.
    mouse('mousemove', 303, 490, document)
    expect(chart.viewport.offset).toBe(340)
    mouse('mousemove', 340, 490, document)
    expect(chart.viewport.offset).toBe(330)
    mouse('mouseup', 340, 490, document)
    // The button is up, so this move no longer belongs to the drag.
    mouse('mousemove', 400, 490, document)
    expect(chart.viewport.offset).toBe(330)
  })

  test('bars too narrow to be seen are dragged many at a time', () => {
    const chart = open()
    chart.SetZoomIndex(14)
    chart.viewport.offset = 90
    expect(chart.DataMove(9, false)).toBe(true)
    // A step of 9 takes 36 bars, four for each unit: 90 − 36 = 54.
    expect(chart.viewport.offset).toBe(54)
  })

  test('the arrows bring the cross, move it, and scroll at the edge', () => {
    const chart = open({ CorssCursorInfo: { IsShowCorss: false } })
    vi.advanceTimersByTime(100)
    press('ArrowLeft')
    expect(chart.ChartCorssCursor!.IsShowCorss).toBe(true)
    expect(chart.cursorDataIndex).toBe(499)
    vi.advanceTimersByTime(100)
    press('ArrowLeft')
    expect(chart.cursorDataIndex).toBe(498)
    // Position 0 is the bar at the left edge, number 340. The next step to the left has no room on
    // the screen, so the view scrolls by one and the cross stays at position 0, now bar 339.
    chart.CursorIndex = 0
    press('ArrowLeft')
    expect([chart.viewport.offset, chart.cursorDataIndex]).toEqual([339, 339])
    press('Escape')
    expect(chart.ChartCorssCursor!.IsShowCorss).toBe(false)
  })

  test.each<[string, () => void]>([
    ['a cross that the keys move', () => press('ArrowLeft')],
    ['a new size', () => facade.OnSize()],
  ])('%s leaves no box beside the pointer, which tells of another bar', (_, change) => {
    const chart = open()
    vi.advanceTimersByTime(100)
    chart.OnMouseMove(400, 100)
    // Moves the point from the pointer to the bar of the cursor, the place where the box is then
    // asked for.
    chart.UpdatePointByCursorIndex()
    const { LastPoint, tooltip } = chart
    tooltip.point(LastPoint.X!, LastPoint.Y!, 0, 0)
    // The box comes with a delay; without this wait the test would pass on a box that was not
    // there yet.
    vi.advanceTimersByTime(500)
    expect(tooltip.element.style.display).not.toBe('none')
    change()
    expect(tooltip.element.style.display).toBe('none')
  })

  test('the cross of the keys stays on a price that changes', () => {
    const chart = open()
    press('ArrowLeft')
    vi.advanceTimersByTime(100)
    const last = packet.data!.at(-1)!
    // Stays just below the high of the bar, so the new close needs no new high.
    const close = Number(last[3]) - 0.01
    facade.UpdateLastData({ ...packet, data: [last.with(5, close)] }, true)
    vi.advanceTimersByTime(100)
    // Turns the height of the cross back into a price, which must be the new close and not the one
    // it was placed on.
    expect(chart.Frame.main.GetYData(chart.LastPoint.Y!)).toBeCloseTo(close, 8)
  })

  test('a live minute bar leaves the labels of a resting pointer', () => {
    const chart = open({ CorssCursorInfo: { IsShowCorss: false }, KLine: { Period: 4 } })
    mouse('mousemove', 300, 100, facade.CanvasElement)
    vi.advanceTimersByTime(100)
    facade.UpdateLastData({ ...packet, data: packet.data!.slice(-1) }, true)
    expect(chart.LastPoint).toMatchObject({ X: 300, Y: 100 })
  })

  test('a pointer has no label before it moves, also when a minute bar comes', () => {
    const chart = open({ CorssCursorInfo: { IsShowCorss: false }, KLine: { Period: 4 } })
    vi.advanceTimersByTime(100)
    const label = vi.spyOn(chart.ChartCorssCursor!.StringFormatX, 'Operator')
    // The pointer enters without a move, as when a chart opens beneath it; a live bar must not
    // take that for a wish to see labels.
    mouse('mouseover', 300, 100, facade.CanvasElement)
    facade.UpdateLastData({ ...packet, data: packet.data!.slice(-1) }, true)
    vi.advanceTimersByTime(100)
    expect(label).not.toHaveBeenCalled()
    mouse('mousemove', 300, 100, facade.CanvasElement)
    vi.advanceTimersByTime(100)
    expect(label).toHaveBeenCalled()
  })

  test('after Escape the cursor is back at the newest bar, and stays with it', () => {
    const chart = open()
    // Three steps bring the cross to 497, and Escape takes the cursor back to 499.
    for (const key of ['ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'Escape']) {
      press(key)
      vi.advanceTimersByTime(100)
    }
    expect(chart.cursorDataIndex).toBe(499)
    // The date lies after all others, so the bar is added as number 500.
    facade.UpdateLastData({ ...packet, data: [packet.data!.at(-1)!.with(0, 20300102)] }, false)
    vi.advanceTimersByTime(100)
    expect(chart.cursorDataIndex).toBe(500)
  })

  test('zooming out ends where all bars are in view, and goes on when older ones have come', () => {
    const chart = open()
    listen(EVENT.DOWNLOAD_NEWDATA)
    const zoomOut = () => {
      for (let i = 0; i < 9; i++) press('ArrowDown')
      return chart.viewport.count
    }
    // 800 places hold all 500 bars, so the remaining presses change nothing.
    expect(zoomOut()).toBe(800)
    facade.AppendData({ ...olderPacket(packet, 1000), hasGotAllData: true })
    // 1000 older bars make 1500 in all, and the limit moves with them.
    expect(zoomOut()).toBe(1500)
  })

  test.each([12, 14])('at level %d the wheel scrolls a tenth of the screen', (level) => {
    // 3000 bars leave enough room in front that the scroll doesn't stop at the first one.
    const chart = open({}, dailyPacket(3000))
    chart.SetZoomIndex(level)
    const { offset, count } = chart.viewport
    chart.OnWheel(new WheelEvent('wheel', { deltaX: -100 }))
    vi.advanceTimersByTime(100)
    // At level 12 this is 16 of 160 bars.
    expect(offset - chart.viewport.offset).toBe(count / 10)
  })

  test('up and down zoom by one level', () => {
    const chart = open()
    press('ArrowUp')
    expect([chart.ZoomIndex, chart.viewport.count]).toEqual([11, 88])
    press('ArrowDown')
    press('ArrowDown')
    expect([chart.ZoomIndex, chart.viewport.count]).toEqual([13, 266])
    // The newest bar stays at the right edge: with 266 in view the offset is 234.
    expect(chart.viewport.offset + chart.viewport.count).toBe(500)
  })
})

describe('what a chart tells of itself', () => {
  const doubleClick = (clientX: number, clientY: number) =>
    facade.CanvasElement.dispatchEvent(new MouseEvent('dblclick', { clientX, clientY }))

  test('the title of an indicator opens its settings with the lines as they look', () => {
    // Only DEA has a style of its own, so DIF shows the usual width beside it.
    const stylesArgs = [{ name: 'DEA', lineWidth: 3, color: 'red' }]
    const paramsList = ['SHORT', 'LONG', 'MID'].map((Name, i) => ({ Name, Value: i + 5 }))
    const chart = open({
      IndexParams: { MACD: { paramsList, stylesArgs } },
    })
    const opened = listen(EVENT.ON_DBCLICK_INDEXTITLE)
    const { Top } = chart.Frame.SubFrame[2]!.Frame.ChartBorder
    // Five pixels below the top of the window lie in the row of its title.
    doubleClick(100, Top + 5)
    expect(opened).toHaveBeenCalledExactlyOnceWith(
      2,
      [
        { Name: 'DIF', Color: expect.any(String), LineWidth: 'LINETHICK1' },
        { Name: 'DEA', Color: 'red', LineWidth: 'LINETHICK3' },
      ],
      paramsList,
      'MACD',
    )
  })

  test('the open interest has no settings', () => {
    const chart = open({ Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'CJL2' }] })
    const opened = listen(EVENT.ON_DBCLICK_INDEXTITLE)
    const titles = chart.Frame.SubFrame.map(({ Frame }) => Frame.ChartBorder.GetTop() + 5)
    for (const y of titles.slice(1)) doubleClick(100, y)
    chart.DrawStart()
    const buttons = document.querySelectorAll('[data-role=index-param]')
    // Window 2 reports no double click, and of the three windows only two have a button.
    expect([opened.mock.calls.map(([window]) => window), buttons.length]).toEqual([[1], 2])
  })

  test('below a closed volume too, a click tells the indicator and a double click enlarges it', () => {
    const chart = open({ Windows: [...option.Windows!, { Index: 'KDJ' }] })
    const [selected, enlarged] = [EVENT.ON_SELECT_SUBINDEX, EVENT.ON_ENLARGE_INDEX].map(listen)
    // Asks for the place at every click, because removing a window moves the others.
    const inWindow = (window: number) =>
      chart.Frame.SubFrame[window]!.Frame.ChartBorder.GetTop() + 30
    const press = (window: number) => {
      const at = { clientX: 100, clientY: inWindow(window) }
      facade.CanvasElement.dispatchEvent(new MouseEvent('click', at))
      doubleClick(at.clientX, at.clientY)
    }
    for (const window of [1, 2]) press(window)
    chart.RemoveIndexWindow(1)
    chart.DrawStart()
    for (const window of [2, 1]) press(window)
    // The volume has no name to tell and can't be enlarged. Once it is removed, KDJ is window 2
    // and MACD window 1, so names and numbers must come from the windows as they now stand.
    expect(selected!.mock.calls.flat()).toEqual(['', 'MACD', 'KDJ', 'MACD'])
    expect(enlarged!.mock.calls.flat()).toEqual([2, 2, 1])
  })

  test('bars that are out of date are told to nobody', () => {
    const CreateInfoBoard = vi.fn()
    const chart = open()
    chart.KLineInfoBoard = { CreateInfoBoard, SetIsShowTooltip() {} } as never
    // From here on the old bars no longer count, until the next history comes.
    chart.awaitData()
    chart.OnMouseMove(300, 100)
    facade.OnSize()
    vi.advanceTimersByTime(100)
    // The pointer and the new size together give one call, and that one is empty.
    expect(CreateInfoBoard.mock.calls.map(([point]) => point.isEmpty)).toEqual([true])
    facade.SetData(packet)
    vi.advanceTimersByTime(100)
    expect(CreateInfoBoard.mock.lastCall![0]).toMatchObject({ isEmpty: false })
  })

  test('statistics may cover all that is on screen', () => {
    const chart = open({ SelectRectRightMenu: true })
    const wanted = listen(EVENT.ON_SELECT_RECT_STATICTISC_MENU)
    facade.StatisticsCurrentRenderData()
    // 159 is the last of the 160 positions on the screen.
    const x = chart.Frame.GetXFromIndex(159)
    expect(wanted).toHaveBeenCalledExactlyOnceWith({ x, y: 0 })
  })

  test('an indicator that does not apply says so, and has no scale', () => {
    const chart = open()
    chart.ChangeIndex(2, '量比')
    chart.ChangeIndex(2, 'VOLRate')
    chart.DrawStart()
    expect(chart.ChartPaint.at(-1)!.ClassName).toBe('NotSupportedPaint')
    expect(chart.Frame.SubFrame[2]!.Frame.HorizontalInfo).toEqual([])
    chart.ChangeIndex(2, 'KDJ')
    chart.DrawStart()
    // The notice has to go with its indicator, or it would be drawn over the lines of KDJ.
    expect(chart.ChartPaint.some((paint) => paint.ClassName === 'NotSupportedPaint')).toBe(false)
    expect(chart.Frame.SubFrame[2]!.Frame.HorizontalInfo).not.toEqual([])
  })
})

test('remarks fly until they are stopped', () => {
  const chart = open()
  chart.DrawStart()
  // The list that comes back is the one the animation takes from, so a remark pushed later flies
  // too.
  const list = chart.StartAnimation({ BarrageList: [{ Text: '看多' }] })
  list.push({ Text: '看空' })
  vi.advanceTimersByTime(100)
  expect(list).toEqual([])
  chart.StopAnimation()
  vi.advanceTimersByTime(100)
  // Stopping has to end the repeated timer, which would go on with an empty list as well.
  expect(vi.getTimerCount()).toBe(0)
})

test('a chart that is gone leaves no listener, timer or element', () => {
  const chart = open()
  // The wheel and the draw leave work waiting, so that disposing has something to cancel.
  chart.OnWheel(new WheelEvent('wheel', { deltaY: 1 }))
  chart.Draw()
  const host = facade.DivElement
  facade.dispose()
  expect(vi.getTimerCount()).toBe(0)
  expect(host.childElementCount).toBe(0)
  calls.clear()
  // A late call on a disposed chart must neither draw nor start a timer that does.
  chart.Draw()
  vi.advanceTimersByTime(100)
  expect(calls.size).toBe(0)
})
