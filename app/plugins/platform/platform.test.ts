/*
 * Checks which topics the platform sends, how a question ends without an answer, and which tab
 * counts as home. The bus is replaced by mocks, so nothing replies unless a test does so itself.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { setMainWindow } from '../../runtime/windows/state'
import { findHomeTab } from './homeTab'
import { platform } from './index'

/**
 * Hoisted because vi.mock runs before the imports. The 3 stands for the slot that bind gives out
 * and that unBind must get back.
 */
const bus = vi.hoisted(() => ({ bind: vi.fn(() => 3), trigger: vi.fn(), unBind: vi.fn() }))
vi.mock('../../runtime/bus', () => bus)
setMainWindow(1)
// Calls are counted exactly, so those of one test must not be left for the next.
afterEach(() => void vi.clearAllMocks())

it.each([
  ['a text', 't1', 'vyr/main/tab/closeById', { windowId: 1, id: 't1' }],
  [
    'another window',
    { id: 't1', windowId: 5 },
    'vyr/main/tab/closeById',
    { windowId: 5, id: 't1' },
  ],
  ['nothing', undefined, 'vyr/main/tab/closeActive', { windowId: 1 }],
  ['a number', 4 as never, 'vyr/main/tab/closeActive', { windowId: 1 }],
])('closes a tab named by %s', async (_, tab, topic, data) => {
  await platform.closeTabById(tab)
  expect(bus.trigger).toHaveBeenCalledExactlyOnceWith(topic, data)
})

it('answers null, and stops listening, when no main window tells its tabs', async () => {
  // The fake clock has to be in place before the question sets its timer.
  vi.useFakeTimers()
  const tabs = platform.getAllTabsMeta()
  // As long as ask waits, so the timer fires just now.
  await vi.advanceTimersByTimeAsync(2_000)
  expect(await tabs).toBeNull()
  expect(bus.unBind).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^getAllTabsMeta-/), 3)
  vi.useRealTimers()
})

// One case for each accepted shape, then a list without a home tab and no answer at all.
it.each([
  [
    [
      { id: 'a', title: '行情' },
      { id: 'b', title: '首页' },
    ],
    'b',
  ],
  [{ tabs: [{ tabId: 'c', functionCode: 'KWNTPRDA7' }] }, 'c'],
  [{ first: { key: 'd', isHome: true } }, 'd'],
  [[{ id: 'a', title: '行情' }], undefined],
  [null, undefined],
])('finds the home tab in %o', (answer, id) => {
  expect(findHomeTab(answer)).toBe(id)
})
