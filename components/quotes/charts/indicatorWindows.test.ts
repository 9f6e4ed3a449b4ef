// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useChartStore } from '@/app_shell/store/chart'
import { dailyPacket } from '@/chart_engine/samples/dailyBars'
import { stubCanvas } from '@/chart_engine/samples/testCanvas'
import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import type { EngineChart } from './frame/useEngineChart'
import { Period } from './hub/periods'
import ChartMarks from './indicators/ChartMarks.vue'
import QuoteChartBox from './QuoteChartBox.vue'
import { samples } from './samples'
import QuoteChartIndexControl from './tools/QuoteChartIndexControl.vue'

/** Whatever the page asks the main process for, nothing comes back. */
vi.mock('@/app_shell/zuf', () => {
  // Each property is another such function, so a chain of any depth, such as
  // `zuf.api.platform.publish()`, can be called.
  const silent = (): unknown =>
    new Proxy(() => {}, {
      // With a callable `then`, `await` would take the proxy for a promise that never settles.
      get: (_target, name) => (name === 'then' || typeof name === 'symbol' ? undefined : silent()),
      apply: () => undefined,
    })
  return { zuf: silent() }
})
vi.mock('@/app_shell/storage/pageStorage', () => ({
  storage: Object.assign(new Map(), { merge() {} }),
}))

/** Hands the chart its bars when a test has them. */
const feed = vi.hoisted(() => ({
  // The mocked `useKlineBars` puts the real function here when the chart is set up. `vi.hoisted`
  // is needed because `vi.mock` is moved above the other statements, where an ordinary constant
  // would not exist yet.
  give: (_bars: Partial<KlineBar>[]) => {},
  chart: undefined as EngineChart<'历史K线图'> | undefined,
}))
vi.mock('./kline/useKlineBars', () => ({
  useKlineBars(
    _props: unknown,
    chart: EngineChart<'历史K线图'>,
    { onLoad }: { onLoad: (bars: readonly Partial<KlineBar>[]) => boolean },
  ) {
    feed.chart = chart
    feed.give = (bars) => {
      // The bars of a test only go through `onLoad`, whose answer decides about the window of the
      // volume. What is drawn is the same sample packet each time.
      const showVolFrame = onLoad(bars)
      chart.engine!.SetData({ ...dailyPacket(100), showVolFrame })
    }
    const state = { value: 'shown' }
    return { state, oldest: () => 1, rows: () => [], subject: () => ({ source: { key: '' } }) }
  },
}))

// The pages are attached to the body and not unmounted by the tests, so the document, the storage
// and the store start afresh for each case.
beforeEach(() => {
  localStorage.clear()
  document.body.replaceChildren()
  stubCanvas()
  setActivePinia(createPinia())
  const size = { width: 860, height: 500 }
  class Observer {
    constructor(private readonly changed: (entries: unknown[]) => void) {}
    /**
     * Reports a size at once, since the test environment lays nothing out and the chart would
     * otherwise get none.
     */
    observe = () => this.changed([{ contentRect: size }])
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer)
})

/**
 * Has the fields that the volume indicators need. With `{ vol: 1 }` alone, a chosen AMO gives way
 * to VOL, and with `{}` the window of the volume goes.
 */
const traded = { vol: 1, amount: 1, turnover_ratio: 1 }

/** The quote page's charts on the bars of a security, and what a user does with them. */
async function openBars(stockCodeKey: StockCodeKey) {
  const box = mount(QuoteChartBox, {
    props: { stockCodeKey, currentType: Period.Day },
    attachTo: document.body,
  })
  const strip = box.getComponent(QuoteChartIndexControl)
  // Draws before anything is read, so that borders, names and the selection belong to the present
  // state.
  const drawn = () => {
    const container = feed.chart!.engine!.REDarorContainer!
    container.DrawStart()
    return container
  }
  // Window 0 is that of the prices. The point lies 30 pixels below the top border of the window,
  // as the borders stand after the new drawing.
  function press(type: string, window: number) {
    const { Frame, UIElement } = drawn()
    const clientY = Frame.SubFrame[window]!.Frame.ChartBorder.GetTop() + 30
    UIElement.dispatchEvent(new MouseEvent(type, { clientX: 300, clientY }))
  }
  const user = {
    loads: (bar: Partial<KlineBar> = traded) => feed.give([bar]),
    opens: (key: StockCodeKey) => box.setProps({ stockCodeKey: key }),
    tab: (name: string) =>
      strip
        .findAll('button')
        .find((tab) => tab.text() === name)!
        .trigger('click'),
    count: (count: number) => strip.vm.$emit('changeWindowCount', count),
    click: (window: number) => press('click', window),
    // As in a browser, a click comes before the double click. Its effects must settle first,
    // because `press` then looks up the window's position again.
    async doubleClick(window: number) {
      press('click', window)
      await flushPromises()
      press('dblclick', window)
    },
    // Counts from the first window below the prices. The buttons need not stand in the document in
    // the order of the windows, so they are sorted by the top of their toolbars: of VOL, MACD, KDJ
    // and RSI, `close(2)` takes index 1 and closes MACD. The drawing comes first, since those tops
    // are read from the page.
    close(window: number) {
      drawn()
      const top = (button: Element) =>
        parseFloat(button.closest<HTMLElement>('.klineframe-toolbar')!.style.top)
      const buttons = document.querySelectorAll<HTMLElement>('[data-role=index-close]')
      ;[...buttons].toSorted((a, b) => top(a) - top(b))[window - 1]!.click()
    },
    /** Chooses an indicator in the list at the title of another. */
    change: (last: string, chosen: string) =>
      box.getComponent(ChartMarks).vm.$emit('changeSub', last, chosen),
    volume: (name: string) => useChartStore().changeVolIndexType(name),
    main: (name: string) => useChartStore().change('mainIndexType', name),
  }

  /** The indicators of the windows in view, that of the selected one in brackets. */
  function windows(): string {
    // Besides the names, this checks after each step that the strip of tabs agrees with the chart,
    // so a mismatch fails the test even where the names are right.
    const { WindowIndex, Frame } = drawn()
    const names = WindowIndex.map((indicator) => indicator!.ID)
    // -1 if no window is selected. Neither that, nor the prices at 0, nor the open interest 'CJL2'
    // may have a marked tab.
    const selected = Frame.SubFrame.findIndex(({ Frame: { Selected } }) => Selected)
    const marked = strip.findAll('[aria-pressed=true]').map((tab) => tab.text())
    const isChoice = selected > 0 && names[selected] !== 'CJL2'
    expect(marked, 'the marked tab').toEqual(isChoice ? [names[selected]] : [])
    const { windowCount, indexManager } = strip.props()
    expect(windowCount, 'the marked number of windows').toBe(indexManager.windows.length)
    // Names MA6, VOL and MACD with window 2 selected give 'MA6 VOL [MACD]'.
    return names.map((name, i) => (i === selected ? `[${name}]` : name)).join(' ')
  }
  // The first bars are there before any step, so each case begins with a filled chart.
  user.loads()
  return { user, windows }
}

type User = Awaited<ReturnType<typeof openBars>>['user']
/**
 * An action, and the windows as they must stand after it.
 */
type Step = [does: (user: User) => unknown, windows: string]

// Each case starts on a new page, but its steps build on one another. In the case of the double
// click, KDJ fills the room, is changed to RSI, and the volume becomes AMO unseen; the next double
// click brings back 'MA6 AMO MACD [RSI]' with both changes. A number of windows counts the prices:
// without volume, 3 gives 'MA6 MACD [KDJ]', and a volume that returns is added to these.
test.each<[string, StockCodeKey, Step[]]>([
  [
    'a tab puts its indicator into the selected window, or goes to that which has it',
    samples.share,
    [
      [(user) => user.count(4), 'MA6 VOL [MACD] KDJ'],
      [(user) => user.tab('RSI'), 'MA6 VOL [RSI] KDJ'],
      [(user) => user.tab('KDJ'), 'MA6 VOL RSI [KDJ]'],
      [(user) => user.click(2), 'MA6 VOL [RSI] KDJ'],
      [(user) => user.change('KDJ', 'WR'), 'MA6 VOL RSI [WR]'],
      [(user) => user.change('WR', 'RSI'), 'MA6 VOL RSI [WR]'],
    ],
  ],
  [
    'without an indicator, a tab opens a window for one',
    samples.share,
    [
      [(user) => user.count(2), 'MA6 VOL'],
      [(user) => user.tab('KDJ'), 'MA6 VOL [KDJ]'],
      [(user) => user.count(1), 'MA6'],
      [(user) => user.tab('KDJ'), 'MA6 VOL [KDJ]'],
    ],
  ],
  [
    'closed windows leave the others as they are',
    samples.share,
    [
      [(user) => user.count(5), 'MA6 VOL [MACD] KDJ RSI'],
      [(user) => user.click(3), 'MA6 VOL MACD [KDJ] RSI'],
      [(user) => user.close(2), 'MA6 VOL [KDJ] RSI'],
      [(user) => user.close(1), 'MA6 [KDJ] RSI'],
      [(user) => user.loads(), 'MA6 [KDJ] RSI'],
      [(user) => user.close(1), 'MA6 [RSI]'],
      [(user) => user.close(1), 'MA6'],
    ],
  ],
  [
    'an indicator takes all room by a double click, until another, a number or a tab is chosen',
    samples.share,
    [
      [(user) => user.count(4), 'MA6 VOL [MACD] KDJ'],
      [(user) => user.doubleClick(3), 'MA6 [KDJ]'],
      [(user) => user.change('KDJ', 'RSI'), 'MA6 [RSI]'],
      [(user) => user.volume('AMO'), 'MA6 [RSI]'],
      [(user) => user.loads(), 'MA6 [RSI]'],
      [(user) => user.doubleClick(1), 'MA6 AMO MACD [RSI]'],
      [(user) => user.doubleClick(2), 'MA6 [MACD]'],
      [(user) => user.tab('WR'), 'MA6 AMO [WR] RSI'],
      [(user) => user.doubleClick(3), 'MA6 [RSI]'],
      [(user) => user.close(1), 'MA6 AMO [WR]'],
      [(user) => user.doubleClick(2), 'MA6 [WR]'],
      [(user) => user.count(4), 'MA6 AMO [MACD] KDJ'],
    ],
  ],
  [
    'the volume goes and comes with the bars, as the user chose it',
    samples.share,
    [
      [(user) => user.volume('AMO'), 'MA6 AMO [MACD]'],
      [(user) => user.loads({ vol: 1 }), 'MA6 VOL [MACD]'],
      [(user) => user.loads({}), 'MA6 [MACD]'],
      [(user) => user.tab('RSI'), 'MA6 [RSI]'],
      [(user) => user.count(3), 'MA6 MACD [KDJ]'],
      [(user) => user.doubleClick(1), 'MA6 [MACD]'],
      [(user) => user.tab('RSI'), 'MA6 [RSI] KDJ'],
      [(user) => user.loads(), 'MA6 AMO [RSI] KDJ'],
    ],
  ],
  [
    'futures have their open interest before any indicator',
    samples.copper,
    [
      [(user) => user.tab('RSI'), 'MA6 VOL CJL2 [RSI]'],
      [(user) => user.close(2), 'MA6 VOL [RSI]'],
      [(user) => user.count(1), 'MA6'],
      [(user) => user.tab('WR'), 'MA6 VOL CJL2 [WR]'],
      [(user) => user.opens(samples.share), 'MA6 VOL MACD [KDJ]'],
      [(user) => user.opens(samples.copper), 'MA6 VOL CJL2 [MACD]'],
    ],
  ],
  [
    'another indicator of the prices leaves the windows below alone',
    samples.share,
    [
      [(user) => user.main('BOLL'), 'BOLL VOL [MACD]'],
      [(user) => user.count(4), 'BOLL VOL [MACD] KDJ'],
      [(user) => user.doubleClick(3), 'BOLL [KDJ]'],
      [(user) => user.main('ENE'), 'ENE [KDJ]'],
    ],
  ],
])('%s', async (_name, security, steps) => {
  const { user, windows } = await openBars(security)
  // The states are compared all at once at the end, so a failure shows the whole course of the
  // steps and not just the first wrong one.
  const seen: string[] = []
  for (const [does] of steps) {
    await does(user)
    // Lets Vue's updates and the watchers finish, or `windows` would read the state before the
    // step.
    await flushPromises()
    seen.push(windows())
  }
  expect(seen).toEqual(steps.map(([, expected]) => expected))
})
