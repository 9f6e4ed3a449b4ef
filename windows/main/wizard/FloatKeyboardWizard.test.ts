// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'

const getWizardData = vi.fn()
vi.mock('@/app_shell/zuf', () => ({ zuf: { api: { fin: { cache: { getWizardData } } } } }))
vi.mock('@/app_shell/storage/userStorage', () => ({ openUserStorage: async () => undefined }))
const { useKeyboardStore } = await import('@/app_shell/store/keyboard')
const { default: FloatKeyboardWizard } = await import('./FloatKeyboardWizard.vue')

HTMLElement.prototype.showPopover = () => {}
afterEach(() => vi.useRealTimers())

it('keeps what was entered from a press elsewhere, until its user has given the search up', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  setActivePinia(createPinia())
  const keyboard = useKeyboardStore()
  keyboard.firstKey = '6'
  const wizard = mount(FloatKeyboardWizard, { attachTo: document.body })
  await flushPromises()
  const pressElsewhere = () =>
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))

  await wizard.get('input').trigger('keydown', { key: 'Enter' })
  expect([getWizardData.mock.calls.length, keyboard.isSearching]).toEqual([1, true])
  pressElsewhere()
  expect(wizard.emitted('close')).toBeUndefined()

  vi.advanceTimersByTime(5_000)
  expect(keyboard.isSearching).toBe(false)
  pressElsewhere()
  expect(wizard.emitted('close')).toHaveLength(1)
  wizard.unmount()
})
