// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { openBars } from '../samples/barChart'
import { dailyPacket } from '../samples/dailyBars'
import { stubCanvas } from '../samples/testCanvas'
import { REDAROR_EVENT_ID as EVENT } from '../types'

let bars: ReturnType<typeof openBars>

beforeEach(() => {
  stubCanvas()
  bars = openBars()
})
// The helpers below search the whole document, so elements left by one test would be counted in
// the next.
afterEach(() => {
  bars.facade.dispose()
  document.body.replaceChildren()
})

const all = (role: string) => [...document.querySelectorAll<HTMLElement>(`[data-role=${role}]`)]
/**
 * A negative index counts from the end, so -1 presses the last one. A role that isn't on the page
 * makes the test throw.
 */
const press = (role: string, index = 0) => all(role).at(index)!.click()
const dateAt = (index: number) => bars.chart.SourceData!.Data[index]!.Date

/**
 * Draws again after subscribing, since a button appears only once its event has a listener. The
 * returned array keeps filling: each later event adds the list of its arguments.
 */
function listen(event: Parameters<typeof bars.told>[0]) {
  const calls = bars.told(event)
  bars.chart.DrawStart()
  return calls
}

describe('the toolbar', () => {
  test('shows only what somebody listens to, and leaves with its chart', () => {
    const counts = () =>
      ['range-toggle', 'export-toggle', 'index-param', 'index-close'].map(
        (role) => all(role).length,
      )
    // The two windows below the main one can be closed without any listener.
    expect(counts()).toEqual([0, 0, 0, 2])
    listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    listen(EVENT.ON_KLINE_TOOLBAR_EXPORT)
    listen(EVENT.ON_DBCLICK_INDEXTITLE)
    expect(counts()).toEqual([1, 1, 2, 2])
    // While data is awaited the indicator windows lose their buttons, but the main toolbar keeps
    // its own.
    bars.chart.awaitData()
    expect(counts()).toEqual([1, 1, 0, 0])
    bars.facade.dispose()
    expect(counts()).toEqual([0, 0, 0, 0])
  })

  test('takes the Escape that closes its list, and no other key, though a code closes it too', () => {
    listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    let heard = 0
    const page = document.body.appendChild(document.createElement('div'))
    page.addEventListener('keydown', () => heard++)
    press('range-toggle')
    // The first Escape closes the list and is kept from the page; the second finds no list and is
    // heard. These events don't bubble, so only a capturing listener further up can hold them
    // back.
    for (const _twice of [1, 2]) page.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
    expect([all('range-item'), heard]).toEqual([[], 1])
    press('range-toggle')
    // A digit closes the list as well, but goes on to the page, which raises the count to 2.
    page.dispatchEvent(new KeyboardEvent('keydown', { key: '6' }))
    expect([all('range-item'), heard]).toEqual([[], 2])
  })

  test('gives an open list the arrows and Enter, which else act on the chart beneath', () => {
    const exported = listen(EVENT.ON_KLINE_TOOLBAR_EXPORT)
    let heard = 0
    const page = document.body.appendChild(document.createElement('div'))
    page.addEventListener('keydown', () => heard++)
    const choose = (...keys: string[]) => {
      press('export-toggle')
      for (const key of [...keys, 'Enter'])
        page.dispatchEvent(new KeyboardEvent('keydown', { key }))
      // Taking the reports out with splice lets each call see only its own choice, while the count
      // of heard keys runs on through all calls.
      return [exported.splice(0), all('export-item').length, heard]
    }
    // Each expected value is one event with one argument.
    const [data, image] = [[[{ value: 'data' }]], [[{ value: 'image' }]]]
    expect(choose('ArrowDown')).toEqual([data, 0, 0])
    // With nothing reached yet, the arrow up starts from the end: index -1 is the last entry.
    expect(choose('ArrowUp')).toEqual([image, 0, 0])
    // Three steps through two entries go 0, 1, 2, and 2 % 2 leads back to the first.
    expect(choose('ArrowDown', 'ArrowDown', 'ArrowDown')).toEqual([data, 0, 0])
    // Enter without an arrow presses the toggle, which closes the list and reports nothing.
    expect(choose()).toEqual([[], 0, 0])
    page.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
    expect(heard).toBe(1)
  })

  test('lists the ranges of its profile, reports a choice and closes', () => {
    const chosen = listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    // Added under the daily profile, so it must be missing from the minute list below.
    bars.facade.AddToolbarCustomRangeOption(20230101, 20230630)
    bars.chart.ranges.ToolbarRangeOptionProfile = 'minuteKline'
    // The second call yields the same value as the first, and a value already listed isn't added
    // again. Dates may come as text or as numbers.
    for (const _twice of [1, 2]) bars.facade.AddToolbarCustomRangeOption('2024-01-01', 20240630)
    press('range-toggle')
    const texts = all('range-item').map(({ textContent }) => textContent)
    // The × in the last text is the remove sign of the user's own range; presets have an empty
    // span in its place.
    expect(texts).toEqual(['近10天', '近20天', '近一个月', '自定义', '×20240101-20240630'])
    press('range-item', -1)
    // isCustom is true only for the entry that asks for dates, not for a range that was added with
    // them.
    expect(chosen).toMatchObject([
      [{ startDate: 20240101, endDateText: '2024-06-30', isCustom: false }],
    ])
    expect([...all('range-item'), ...all('dropdown-blocker')]).toEqual([])
  })

  test('removes a range by its ×, without choosing it', () => {
    const chosen = listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    const removed = listen(EVENT.ON_KLINE_TOOLBAR_CUSTOM_RANGE_REMOVE)
    // Adding a range also selects it, which the end of this test relies on: removing the selected
    // range empties the label on the button.
    const { Value: value } = bars.facade.AddToolbarCustomRangeOption(20240101, 20240630)!
    expect(bars.facade.GetToolbarCustomRangeOption()?.Value).toBe(value)
    press('range-toggle')
    press('range-item-remove')
    expect([chosen, removed]).toEqual([[], [[{ value }]]])
    expect(all('range-toggle')[0]!.textContent).toBe('')
  })

  test('writes labels as they are, in a host too, and is not touched by ticks and scrolling', () => {
    listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    const host = document.body.appendChild(document.createElement('div'))
    bars.chart.toolbars.setHost(host)
    bars.facade.SetToolbarRangeSelection('', '<b>&')
    // The label comes back letter for letter, so it was written as text and not read as markup.
    // Comparing the whole host also shows that nothing else in it has text.
    expect([all('range-toggle').length, host.textContent]).toEqual([1, '<b>&'])

    // The callback can stay empty: everything runs without a pause, so the records are still
    // waiting when takeRecords collects them.
    const changes = new MutationObserver(() => {})
    for (const toolbar of document.querySelectorAll('.klineframe-toolbar'))
      changes.observe(toolbar, { subtree: true, childList: true, attributes: true })
    // Sends the last bar once more, as a tick would. Even setting an attribute to its old value
    // would leave a record, so the toolbar has to compare before it writes.
    bars.facade.UpdateLastData({ ...bars.packet, data: bars.packet.data!.slice(-1) }, true)
    bars.chart.scroll(-20)
    bars.chart.DrawStart()
    expect(changes.takeRecords()).toEqual([])
  })

  test('keeps its dates from the title of a narrow chart', () => {
    listen(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
    bars.facade.SetToolbarRangeSelection('', '20260101-20261228')
    const shownAt = (width: number) => {
      bars.facade.DivElement.style.width = `${width}px`
      bars.facade.OnSize()
      bars.chart.DrawStart()
      return all('range-toggle')[0]!.textContent
    }
    // The way back to 500 shows that the label is only hidden at 200 and not lost.
    expect([500, 200, 500].map(shownAt)).toEqual(['20260101-20261228', '', '20260101-20261228'])
  })

  test('closes a window, and then the one that took its place', () => {
    const closed = listen(EVENT.ON_CLICK_INDEX_KLINE_CLOSE)
    press('index-close')
    // The window below has moved up, so the first button now belongs to it, and both closings
    // report index 1.
    press('index-close')
    expect(closed).toEqual([
      ['VOL', 1],
      ['MACD', 1],
    ])
    expect(all('index-close')).toEqual([])
  })
})

describe('a held count', () => {
  const shown = () => [bars.chart.viewport.offset, bars.chart.viewport.count]
  function resize() {
    bars.facade.DivElement.style.width = '500px'
    bars.facade.OnSize()
  }
  // The date lies after all others, so this adds a bar at the end instead of changing one; its
  // values are those of the first bar.
  const append = () =>
    bars.facade.UpdateLastData(
      { ...bars.packet, data: [[20990101, ...bars.packet.data![0]!.slice(1)]] },
      false,
    )

  test('outlasts a resize, a zoom and new data', () => {
    bars.facade.SetLockKlineCount(30)
    resize()
    bars.chart.zoomByKey('out')
    append()
    // 500 bars and the new one make 501, and 501 - 30 = 471: the view still ends at the last bar.
    expect(shown()).toEqual([471, 30])
    bars.facade.SetData(dailyPacket(100))
    // Likewise with fewer bars, 100 - 30 = 70.
    expect(shown()).toEqual([70, 30])
    // Zero lifts the hold, and the count returns to the page size.
    bars.facade.SetLockKlineCount(0)
    expect(shown()[1]).toBe(bars.chart.PageSize)
  })

  test('of a range is that of its bars, and grows by a new one', () => {
    // Dates in reverse order, or before the first bar, select nothing and are answered with false.
    expect(bars.facade.SetVisibleDateRange(dateAt(20), dateAt(10))).toBe(false)
    expect(bars.facade.SetVisibleDateRange(19000101, 19000102)).toBe(false)
    bars.facade.SetVisibleDateRange(dateAt(10), dateAt(19))
    append()
    // Bars 10 to 19 end before the last one, so the appended bar changes neither offset nor count.
    expect(shown()).toEqual([10, 10])
    // This range reaches the newest bar and holds 501; the next bar joins it, which makes 502.
    bars.facade.SetVisibleDateRange(dateAt(0), 20990101)
    resize()
    bars.facade.UpdateLastData(
      { ...bars.packet, data: [[20990102, ...bars.packet.data![0]!.slice(1)]] },
      false,
    )
    expect(shown()).toEqual([0, 502])
  })

  test.each([
    { isLocked: false, asks: 1 },
    { isLocked: true, asks: 0 },
  ])('of a range gives way to the user, unless it is locked: $isLocked', ({ isLocked, asks }) => {
    const asked = bars.told(EVENT.DOWNLOAD_NEWDATA)
    bars.facade.SetVisibleDateRange(dateAt(0), dateAt(499))
    bars.chart.ranges.SetToolbarRangeLocked(isLocked)
    // The view already begins at the first bar, yet showing a range must not by itself ask for
    // older data.
    bars.chart.onViewMoved()
    expect(asked).toHaveLength(0)
    // Only a step to the left by the user may ask, and a locked range doesn't let it come to that.
    if (bars.chart.DataMoveLeft()) bars.chart.onViewMoved()
    expect(asked).toHaveLength(asks)
    bars.chart.zoomByKey('in')
    // Zooming in leaves fewer than the 500 bars of the range only when it isn't locked.
    expect(shown()[1]! < 500).toBe(!isLocked)
  })
})
