// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowReactive } from 'vue'

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: {}, channel: {} }) }))
vi.mock('@/components/common/host', () => ({
  host: { channel: { subscribe: () => () => {} }, store: () => {} },
}))
const { useChartMenu } = await import('./useChartMenu')

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })

// Runs the real menu in a scope of its own against stubbed quote and host modules, and counts the
// menu's buttons in the document, which useChartMenu itself never returns.
test('a menu goes with its security, which a step through the list may still replace', async () => {
  setActivePinia(createPinia())
  // Shallow is enough: the test replaces the whole security, which is what the watcher on its key
  // reacts to.
  const props = shallowReactive({ stockCodeKey: share('600519'), featureType: 1 })
  const scope = effectScope()
  const menu = scope.run(() => useChartMenu('GOLBALFOREIGNTICK', props, {}))!
  const lines = () => document.querySelectorAll('[role=menu] button').length

  menu.open(new MouseEvent('contextmenu'))
  expect(lines()).toBeGreaterThan(0)
  props.stockCodeKey = share('600036')
  // The watcher that closes the menu runs in the next flush, not with the assignment.
  await nextTick()
  expect(lines()).toBe(0)
  scope.stop()
})
