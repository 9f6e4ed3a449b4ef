// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const platform = { subscribe: vi.fn(), unSubscribe: vi.fn(), setParam: vi.fn() }
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { platform, tool: { getVersion: async () => '1' } } }),
}))
const ownWindow = { raise: vi.fn() }
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow }))
const { goToTab } = await import('@/app_shell/jumps/order')
const { usePageTopics } = await import('./usePageTopics')

it('stays behind articles, also two in a row, unless its user has gone on here before they came', () => {
  // The scope stands in for a component, so that what the composable registers has an owner.
  effectScope().run(usePageTopics)
  const tell = (event: string) => {
    const [, hear] = platform.subscribe.mock.calls.find(
      ([topic]) => topic === `newWindow/${event}`,
    )!
    // Each event comes for both articles before the next event does, so the second is asked for
    // while the first is still under way.
    for (const url of ['first', 'second']) hear({ url })
  }
  tell('asked')
  tell('raised')
  expect(ownWindow.raise).not.toHaveBeenCalled()
  tell('asked')
  // Going to a tab after the asking counts as having gone on here, so now the window does come
  // forward, and only once for the two articles.
  goToTab()
  tell('raised')
  expect(ownWindow.raise).toHaveBeenCalledOnce()
})
