// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'

// The factory runs when the mocked module is first loaded, which the imports below bring about.
// The product list is empty, so no entry can come from it.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { cache: { getProductList: () => [] } },
      platform: { publish: async () => undefined },
    },
    channel: { publish: vi.fn() },
  }),
}))
const { useCommonStore } = await import('@/app_shell/store/common')
const { jumpWithinMarket } = await import('@/app_shell/jumps/jumps')
const { presses } = await import('./presses')

const share = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
beforeEach(() => setActivePinia(createPinia()))

/**
 * Mounts a button inside a div that carries the attributes under test. A click notes the code that
 * the common store holds at that moment, so an empty `pressed` means that no click got through to
 * the button.
 */
function showButton() {
  const pressed: string[] = []
  const onClick = () => pressed.push(useCommonStore().stockCodeKey.prod_code)
  const page = mount(() => h('div', presses, h('button', { onClick })))
  return { pressed, button: page.get('button') }
}

it('acts on the security that was chosen a moment before', async () => {
  const { pressed, button } = showButton()
  // Not awaited, so that the press follows while the update may still be under way.
  void useCommonStore().updateStockCodeKey({ ...share })
  await button.trigger('pointerdown')
  await button.trigger('click')
  await flushPromises()
  expect(pressed).toEqual(['600519'])
})

it.each([
  ['waits for the answer to what was entered', share, ['600519']],
  ['does nothing where that is not found', undefined, []],
])('%s', async (_, found, expected) => {
  const { pressed, button } = showButton()
  // Holds one resolver for each `enter`, in order. A promise runs its executor at once, so
  // `answers[0]` exists as soon as the first `enter` returns.
  const answers: ((found?: typeof share) => void)[] = []
  const enter = () => void jumpWithinMarket(new Promise((resolve) => answers.push(resolve)))
  enter()
  await button.trigger('pointerdown')
  await button.trigger('click')
  // What is entered afterwards is not meant.
  enter()
  // Answers only the first lookup, while the second stays open. With `share` the held click is
  // sent again and notes 600519; with undefined it is dropped.
  answers[0]!(found)
  await flushPromises()
  answers[1]!({ ...share, prod_code: '600036' })
  await flushPromises()
  expect(pressed).toEqual(expected)
  // The later entry still takes effect, though no click has noted it.
  expect(useCommonStore().stockCodeKey.prod_code).toBe('600036')
})
