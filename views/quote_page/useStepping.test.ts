// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, type EffectScope } from 'vue'
import type { StockCodeKey } from '@/contract/security'

const publish = vi.fn()
/**
 * Knows a name for `c` alone, the one entry that `open` lists without a name.
 */
const quote = { getReal: vi.fn(async () => ({ 'c.XSHG': { prod_name: '丙' } })) }
const cache = { getHqTypeCode: vi.fn(async () => 'ESA.M') }
vi.stubGlobal(
  'zuf',
  fakeZuf({
    api: { fin: { quote, cache }, sa: { track: vi.fn() }, platform: { publish: vi.fn() } },
    channel: { publish },
  }),
)
const { nextSecurity } = await import('@/app_shell/jumps/nextSecurity')
const { neighbour, useStepping } = await import('./useStepping')
const { useCommonStore } = await import('@/app_shell/store/common')

const security = (prod_code: string, rest: Partial<StockCodeKey> = {}) => ({
  prod_code,
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: prod_code,
  ...rest,
})

let scope: EffectScope
const isActive = ref(true)
let page: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  isActive.value = true
  page = document.body.appendChild(document.createElement('div'))
  // `useStepping` runs outside a component here, so a scope of its own holds its effects until
  // `afterEach` stops it.
  scope = effectScope()
  scope.run(() =>
    useStepping({ isActive: () => isActive.value, page: () => page, listName: () => '自选股' }),
  )
})
afterEach(() => {
  scope.stop()
  page.remove()
  vi.useRealTimers()
})

/**
 * Lets 60 ms pass after the key, more than the 50 ms of a burst, so that two calls are two
 * requests.
 */
async function press(key: string, target: EventTarget = document.body) {
  target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  await vi.advanceTimersByTimeAsync(60)
}
const turn = (deltaY: number, target: EventTarget, keys = {}) =>
  target.dispatchEvent(Object.assign(new WheelEvent('wheel', { deltaY, bubbles: true }), keys))

/** The security once the page has settled. */
async function shown() {
  await vi.advanceTimersByTimeAsync(300)
  return useCommonStore().stockCodeKey.prod_code
}

/**
 * The list is a, b, c in this order. `current` may also be a code that is not among them.
 */
function open(current: string) {
  const store = useCommonStore()
  store.updateCurrProductList([security('a'), security('b'), security('c', { prod_name: '' })])
  store.stockCodeKey = security(current)
  return store
}

test('every press counts, also those that come before the page shows the last one', async () => {
  open('a')
  // The second press does not wait for `shown`: it has to count from b, which the first one chose,
  // and not from a. Later the ends are crossed: from c, (2 + 1 + 3) % 3 = 0 is a, and back from a,
  // (0 - 1 + 3) % 3 = 2 is c.
  await press('PageDown')
  await press('PageDown')
  expect(await shown()).toBe('c')
  expect(useCommonStore().stockCodeKey.prod_name).toBe('丙')
  await press('PageDown')
  expect(await shown()).toBe('a')
  await press('PageUp')
  expect(await shown()).toBe('c')
})

test('presses that a busy page hears all at once count one by one', async () => {
  open('a')
  // Both events are dispatched in one go, but their stamps lie 200 ms apart. That is no burst, so
  // each counts, from a to b to c. Judged by the time of arrival they would be one step and end at
  // b.
  for (const timeStamp of [1000, 1200]) {
    const event = new KeyboardEvent('keydown', { key: 'PageDown', bubbles: true })
    document.body.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: timeStamp }))
  }
  expect(await shown()).toBe('c')
})

test('a key that follows at once can wait for the step', async () => {
  open('a')
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown', bubbles: true }))
  // Asked right after the key, before any timer has run. The store is read only once `arrived` has
  // resolved, so b shows that the step was complete by then.
  const seen = nextSecurity.arrived().then(() => useCommonStore().stockCodeKey.prod_code)
  await vi.advanceTimersByTimeAsync(300)
  expect(await seen).toBe('b')
})

test('a held key leads on while it is held, and not beyond', async () => {
  const store = open('a')
  const seen = new Set<string>()
  await press('PageDown')
  await vi.advanceTimersByTimeAsync(300)
  // Repeats come every 33 ms, closer together than a burst. One that arrives while a step is still
  // awaited is ignored by `press` and leaves `askedAt` alone, so the steps that do start can still
  // count singly.
  for (let held = 0; held < 20; held++) {
    const key = { key: 'PageDown', repeat: true, bubbles: true }
    document.body.dispatchEvent(new KeyboardEvent('keydown', key))
    await vi.advanceTimersByTimeAsync(33)
    seen.add(store.stockCodeKey.prod_code)
  }
  expect(seen).toEqual(new Set('abc'))
  // One step may be under way when the key is let go. It may still land, on the neighbour of what
  // is shown now, and another second must add nothing.
  const next = neighbour(store.currProductList, store.stockCodeKey, 1)!.prod_code
  expect(await shown()).toBe(next)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await shown()).toBe(next)
})

test('a security that the list does not have leads to its first one', async () => {
  open('x')
  // With x the index is negative, so `neighbour` gives the first entry whatever the direction;
  // PageUp does not lead to the last.
  await press('PageUp')
  expect(await shown()).toBe('a')
})

test('the wheel steps once a turn, upwards to the one before, and only over the page', async () => {
  open('b')
  // Five events at once are one burst, and each counts from b, kept in `from`, so the target stays
  // a. Counted singly they would lead over a, c, b and a to c.
  for (let i = 0; i < 5; i++) turn(-100, page)
  await vi.advanceTimersByTimeAsync(60)
  expect(await shown()).toBe('a')
  // The body contains the page and not the reverse, so a turn there fails the `contains` test.
  turn(100, document.body)
  turn(100, page, { ctrlKey: true })
  expect(await shown(), 'beside the page, or to zoom').toBe('a')
})

// `isActive` is handed to the store as `isWanted`. The step is therefore expected to be dropped
// even when the page is left only after it was asked for.
test.each([0, 100])('a step does not bring back a page that is left %i ms later', async (time) => {
  open('a')
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown', bubbles: true }))
  await vi.advanceTimersByTimeAsync(time)
  isActive.value = false
  expect(await shown()).toBe('a')
})

test('the keys rest while the page is hidden or somebody types', async () => {
  open('a')
  // The event bubbles from the input up to the listener on `document`, where `belongsElsewhere`
  // turns it away.
  await press('PageDown', page.appendChild(document.createElement('input')))
  isActive.value = false
  await nextTick()
  await press('PageDown')
  await press('ArrowUp')
  expect(await shown()).toBe('a')
  expect(publish).not.toHaveBeenCalledWith('TrendTick/zoomTick', 'UPARROW')
  isActive.value = true
  await nextTick()
  // The same key works once the page is active, which shows that being hidden was what silenced it
  // before.
  await press('ArrowUp')
  expect(publish).toHaveBeenCalledWith('TrendTick/zoomTick', 'UPARROW')
})
