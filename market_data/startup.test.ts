/*
 * Drives the start-up with imitated steps and fake timers, to see which steps wait for others and
 * what the user is told. Each test sets how the steps settle, starts, and then moves the clock
 * past the delays and retries. The module under test is loaded once, so its background retries are
 * shared by the tests.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const steps = {
  hotKeys: vi.fn(),
  lists: vi.fn(),
  layouts: vi.fn(),
  plates: vi.fn(),
  tables: vi.fn(),
}
vi.mock('./wizard/wizard', () => ({ initCacheAndShortcuts: steps.hotKeys }))
// With local plates the start-up would skip initPlateTree.
vi.mock('./plates/codeTable', () => ({
  codeTableModal: { initPlateTree: steps.plates },
  hasLocalPlates: false,
}))
vi.mock('./caches/loadTables', () => ({
  initMbqMarketCode: vi.fn(),
  initMarketDetailCache: steps.tables,
}))
vi.mock('./servers', () => ({ getServerAddress: vi.fn(), setQuoteServers: vi.fn() }))
vi.mock('./live', () => ({ initWebsocket: vi.fn() }))
vi.mock('@/app_shell/records/boardLayouts', () => ({
  boardFieldService: { whenRead: steps.layouts },
}))
vi.mock('@/app_shell/store/optionals', () => ({
  useOptionalsStore: () => ({ getData: steps.lists }),
}))
vi.mock('@/app_shell/utils/systemKeyStrings', () => ({ initSystemKeyString: vi.fn() }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
/**
 * Loaded only here because the factories above read steps, which a static import would reach
 * before it is set.
 */
const { missingParts, startMarketData } = await import('./startup')

const onMissing = vi.fn()

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  setActivePinia(createPinia())
  // The reset leaves getData returning undefined, which the start-up takes for a failure.
  steps.lists.mockResolvedValue(true)
})
afterEach(() => vi.useRealTimers())

test('neither the window nor its lists and tables wait for the hot keys', async () => {
  steps.hotKeys.mockReturnValue(new Promise(() => {}))
  await startMarketData(onMissing)
  // Plates and tables are first asked for after this second.
  await vi.advanceTimersByTimeAsync(1_000)
  for (const step of Object.values(steps)) expect(step).toHaveBeenCalledOnce()
  expect(onMissing).not.toHaveBeenCalled()
})

test('what fails behind the tabs is named, and asked for until it is there', async () => {
  steps.lists.mockResolvedValue(false)
  for (const step of [steps.layouts, steps.plates]) step.mockRejectedValue(new Error('lost'))
  await startMarketData(onMissing)
  await vi.advanceTimersByTimeAsync(100_000)
  // The lists fail before the first report. The second comes because two names are new, and it
  // repeats the one already told.
  expect(onMissing.mock.calls).toEqual([[['自选股']], [['自选股', '行情列表设置', '板块']]])

  steps.plates.mockReset()
  steps.layouts.mockReset()
  await vi.advanceTimersByTimeAsync(1_000_000)
  // One success ends the retries, however far the clock runs.
  expect(steps.plates).toHaveBeenCalledOnce()
  expect(missingParts()).toEqual(['自选股'])
})
