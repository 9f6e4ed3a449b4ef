// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { provideViewActivity } from '@/components/common/viewActivity'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import type { KlineInfoData } from '../info_board/types'

/**
 * Stands for the live quote and outlasts a single test, so each test pushes its own price before
 * it tells of a bar.
 */
let price: number | undefined
let live: LiveQuotesOptions<SnapshotRecord>
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(_: unknown, options: typeof live) {
    // Keeps the callbacks of the title mounted last, so that `push` and `forget` can call them as
    // the quotes would.
    live = options
    return { get: () => (price === undefined ? undefined : { last_px: price }) }
  },
}))
const { useTitleValues } = await import('./useTitleValues')

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const share = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }

function openTitle() {
  const isActive = ref(true)
  let title!: ReturnType<typeof useTitleValues>
  const Title = defineComponent(() => {
    title = useTitleValues(() => share)
    return () => null
  })
  // `provide` reaches descendants only, so the view's activity has to come from a component around
  // the title.
  mount(
    defineComponent(() => {
      provideViewActivity(() => isActive.value)
      return () => h(Title)
    }),
  )
  return {
    async goAwayAndBack() {
      isActive.value = false
      // Without this wait the flag would be true again before Vue runs the watcher, which would
      // see no change and remember no bar.
      await nextTick()
      isActive.value = true
      await nextTick()
    },
    push(last_px: number) {
      // The price comes first, because the callback merely requests a repaint, which then reads
      // it.
      price = last_px
      live.onQuotes!([], [])
    },
    forget() {
      price = undefined
      live.onForgotten!([])
    },
    /** The chart tells of a bar, as it does with every change of it. */
    tell(Close: number, Date = 20261229) {
      // Measured from a close of 10: a bar at 11 has a change of 1 and an increase of 10 per cent.
      const [Px_change, Increase] = [Close - 10, 10 * (Close - 10)].map(String)
      const bar = { Close, YClose: 10, Px_change, Increase, Date, period: '周线' }
      title.handlerColumnData(bar as KlineInfoData)
    },
    async figures() {
      // Later changes wait for the paint schedule, so the fake clock must move on before the
      // figures are read.
      await vi.advanceTimersByTimeAsync(250)
      const { period, price, changeRate, change } = title.values.value
      return [period, price.text, changeRate!.text, change.text].join(' ')
    },
  }
}

it('shows the last known price to a user who comes back, until the chart has caught up', async () => {
  const title = openTitle()
  title.push(11)
  title.tell(11)
  await title.goAwayAndBack()
  expect(await title.figures()).toBe('周线 11.00 10.00% 1.00')
  // The bar at 11 was the newest when the view was hidden, so the new price now replaces its
  // close.
  title.push(12)
  expect(await title.figures()).toBe('周线 12.00 20.00% 2.00')

  // The pointer crosses the chart, which still has its old bars.
  title.tell(9, 20261222)
  expect(await title.figures()).toBe('周线 9.00 -10.00% -1.00')
  // The same bar as before the view was hidden, so the live 12 stands in for its 11 again.
  title.tell(11)
  expect(await title.figures()).toBe('周线 12.00 20.00% 2.00')

  title.forget()
  expect(await title.figures()).toBe('周线 -- -- --')
  title.push(13)
  // The chart has caught up with the price, which ends the replacement: the 11 that follows is
  // shown as told.
  title.tell(13)
  title.tell(11)
  expect(await title.figures()).toBe('周线 11.00 10.00% 1.00')
})

// Neither 9 nor 110 equals the live 11, so no bar is remembered when the view is hidden, and the
// push of 12 changes nothing.
it.each([
  ['of an older bar', 9],
  ['in an adjustment of its own', 110],
])('leaves a price alone that the chart tells %s', async (_, told) => {
  const title = openTitle()
  title.push(11)
  title.tell(told)
  const before = await title.figures()
  await title.goAwayAndBack()
  title.push(12)
  expect(await title.figures()).toBe(before)
})
