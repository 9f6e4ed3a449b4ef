// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const platform = { subscribe: vi.fn(), unSubscribe: vi.fn(), setParam: vi.fn() }
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { platform, tool: { getVersion: async () => '1' } } }),
}))
const ownWindow = { raise: vi.fn() }
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow }))
const { goToTab, newestJump } = await import('@/app_shell/jumps/order')
const { usePageTopics } = await import('./usePageTopics')

it('stays behind an article, unless its user has gone on here before that came', () => {
  effectScope().run(usePageTopics)
  const [, hear] = platform.subscribe.mock.calls.find(([topic]) => topic === 'newWindow/raised')!
  const article = { jump: newestJump() }
  hear(article)
  expect(ownWindow.raise).not.toHaveBeenCalled()
  goToTab()
  hear(article)
  expect(ownWindow.raise).toHaveBeenCalledOnce()
})
