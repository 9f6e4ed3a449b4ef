// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const platform = { subscribe: vi.fn(), unSubscribe: vi.fn(), setParam: vi.fn() }
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { platform, tool: { getVersion: async () => '1' } } }),
}))
const ownWindow = { raise: vi.fn() }
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow }))
const { beginArticle, goToTab } = await import('@/app_shell/jumps/order')
const { usePageTopics } = await import('./usePageTopics')

it('stays behind articles, also two in a row, unless its user has gone on here before they came', () => {
  effectScope().run(usePageTopics)
  const [, hear] = platform.subscribe.mock.calls.find(([topic]) => topic === 'newWindow/raised')!
  const articles = [{ jump: beginArticle() }, { jump: beginArticle() }]
  articles.forEach(hear)
  expect(ownWindow.raise).not.toHaveBeenCalled()
  goToTab()
  articles.forEach(hear)
  expect(ownWindow.raise).toHaveBeenCalledOnce()
})
