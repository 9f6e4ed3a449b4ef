// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { platform: { publish: async () => undefined } },
    channel: { publish: vi.fn() },
  }),
}))
const { useCommonStore } = await import('@/app_shell/store/common')
const { useKeyboardStore } = await import('@/app_shell/store/keyboard')
const { usePresses } = await import('./usePresses')

const share = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
beforeEach(() => setActivePinia(createPinia()))

/**
 * The click handler reads the store when it runs, so `pressed` shows which security a click acted
 * on, and stays empty if the click was held back for good.
 */
function showButton() {
  const pressed: string[] = []
  const onClick = () => pressed.push(useCommonStore().stockCodeKey.prod_code)
  const page = mount(() => h('div', usePresses(), h('button', { onClick })))
  return { pressed, button: page.get('button') }
}

it('acts on the security that was chosen a moment before', async () => {
  const { pressed, button } = showButton()
  void useCommonStore().updateStockCodeKey({ ...share })
  // This has to settle the choice. No search is running, so the click after it passes `holdClick`
  // at once and reads whatever the store holds by then.
  await button.trigger('pointerdown')
  await button.trigger('click')
  expect(pressed).toEqual(['600519'])
})

it.each([
  ['waits for the answer to what was entered', true, ['600519']],
  ['does nothing where that is not found', false, []],
])('%s', async (_, isFound, expected) => {
  const { pressed, button } = showButton()
  const keyboard = useKeyboardStore()
  keyboard.isSearching = true
  await button.trigger('pointerdown')
  await button.trigger('click')
  // The choice has to be under way by the time the end of the search is noticed. `holdClick` then
  // looks for a settling choice, and without one it drops the click, as the second case expects.
  if (isFound) void useCommonStore().updateStockCodeKey({ ...share })
  keyboard.isSearching = false
  await flushPromises()
  expect(pressed).toEqual(expected)
})
