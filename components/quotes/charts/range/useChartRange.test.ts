// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, useTemplateRef } from 'vue'
import { REDAROR_EVENT_ID } from '@/chart_engine'
import type { KLineChartContainer } from '@/chart_engine/kline/klineChartContainer'
import { dailyPacket } from '@/chart_engine/samples/dailyBars'
import { stubCanvas } from '@/chart_engine/samples/testCanvas'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { useEngineChart } from '../frame/useEngineChart'
import { quote, samples } from '../samples'

/**
 * Holds the options last passed to `useLiveQuotes`, so that a test can call `load` and `onQuotes`
 * itself, at a moment of its choosing.
 */
let live: LiveQuotesOptions<SnapshotRecord>
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(_: unknown, options: typeof live) {
    live = options
    return { restart: vi.fn() }
  },
}))
const { useChartRange } = await import('./useChartRange')

const MONTH = 22
const days = dailyPacket(500)
/**
 * The range starts at the 22nd bar from the end, which is index 478 of 500.
 */
const [first, last] = [days.data!.at(-MONTH)![0], days.data!.at(-1)![0]]
const month = { value: `custom-range-${first}-${last}` }

/** A chart of bars, of which a range has the last month. */
function openChart() {
  stubCanvas()
  setActivePinia(createPinia())
  // happy-dom does no layout, so this observer reports a fixed size as soon as it is asked to
  // observe.
  class Observer {
    constructor(private readonly changed: (entries: unknown[]) => void) {}
    observe = () => this.changed([{ contentRect: { width: 860, height: 500 } }])
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer)
  let chart!: ReturnType<typeof useEngineChart<'历史K线图'>>
  const Chart = defineComponent(() => {
    chart = useEngineChart<'历史K线图'>(useTemplateRef('area'), {
      option: () => ({
        Type: '历史K线图',
        Symbol: '600000.XSHG',
        Windows: [{}],
        IsApiPeriod: true,
      }),
    })
    let data: typeof days | undefined
    const display = chart.fillWith(
      () => data,
      (engine, shown) => engine.SetData(shown),
    )
    useChartRange(chart, {
      props: { stockCodeKey: samples.share, isActive: true, isShown: true, featureType: 1 },
      kind: 'KLINE',
      codes: () => '600000.XSHG',
      rows: () => data?.data ?? [],
      // All 500 bars come either way. For a range, `lead` is 478, the number of bars before its
      // first one.
      request: async (range) => ({ ...days, lead: range && days.data!.length - MONTH }),
      show(history) {
        data = history
        display()
      },
      merge(quotes) {
        // The last bar keeps its figures and takes only the date of the quote, as the bar of a
        // longer period does on a new day.
        const [, ...figures] = days.data!.at(-1)!
        const grown = [quotes[0]!.market_date!, ...figures]
        chart.engine!.UpdateLastData({ ...days, data: [grown] }, true)
      },
      clear: () => chart.blank(),
    })
    return () => h('div', [h('div', { ref: 'area' })])
  })
  // `chart` is assigned during the component's setup, so it can be read only after mounting.
  mount(Chart, { attachTo: document.body })
  return chart.engine!
}

const load = () => live.load!(quote(), new AbortController().signal)

test.each([
  ['a part of a range', 3],
  ['the whole of it', 0],
])(
  '%s stays in view when the same dates come again, and the cursor on its bar',
  async (_, steps) => {
    const engine = openChart()
    const container = engine.REDarorContainer as unknown as KLineChartContainer
    const shown = () => [container.viewport.offset, container.viewport.count]
    const atCursor = () => container.cursorDataIndex
    await load()
    container.mapEvent.fire(REDAROR_EVENT_ID.ON_KLINE_TOOLBAR_RANGE_CHANGE, month)
    // The choice raises the load count, which is an input of the feed; that change has to settle
    // before the range is loaded.
    await flushPromises()
    await load()
    expect(shown()).toEqual([500 - MONTH, MONTH])
    container.cursor.hold(495)
    // Zooming in leaves only a part of the range on screen, so `isFullView` must have become false
    // by the next load. Otherwise `fit` would stretch the view back to offset 478 and 22 bars.
    // With no steps, `fit` sets the whole range again and must end at the same place.
    for (let step = 0; step < steps; step++) container.zoomByKey('in')
    container.DrawStart()
    const before = shown()
    await load()
    expect([shown(), atCursor()]).toEqual([before, 495])
  },
)

test('the label follows a bar that grows into a new day', async () => {
  const { ranges } = openChart().REDarorContainer as unknown as KLineChartContainer
  await load()
  // This need not be a real calendar day, only a greater number than the last date.
  const next = Number(last) + 1
  live.onQuotes!([quote({ market_date: next })], ['600000.XSHG'])
  // No timer is awaited, so the label has to come from `followNewest` at the merge, not from the
  // delayed write after a move of the view.
  expect(ranges.ToolbarRangeState.Label).toMatch(new RegExp(`-${next}$`))
})
