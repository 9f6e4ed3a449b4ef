// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { h, nextTick, ref, useTemplateRef } from 'vue'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { useFocus } from './useFocus'

// The first call comes while `isOn` is false, so it has to stay pending until the page is in
// sight. The second works only because the flag was put back to false in between: otherwise the
// watched value would not change.
it('takes the keyboard for every security that is typed, also when the first came before its page was in sight', async () => {
  setActivePinia(createPinia())
  const keyboard = useKeyboardStore()
  const isOn = ref(false)
  const chart = mount(
    {
      setup() {
        const root = useTemplateRef<HTMLElement>('root')
        // No `calls` are given, so the focus after mounting can come from the keyboard flag alone.
        useFocus(() => root.value, { isOn: () => isOn.value, calls: () => [] })
        return () => h('section', { ref: 'root', tabindex: -1 })
      },
    },
    { attachTo: document.body },
  ).element as HTMLElement
  const hasFocus = () => document.activeElement === chart

  keyboard.updateFromKeyboard(true)
  await nextTick()
  isOn.value = true
  await vi.waitUntil(hasFocus)
  // Without the blur, the second wait would pass on the focus that the first call brought.
  chart.blur()
  keyboard.updateFromKeyboard(true)
  await vi.waitUntil(hasFocus)
  expect(keyboard.fromKeyboard).toBe(false)
})
