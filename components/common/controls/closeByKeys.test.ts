// @vitest-environment happy-dom
import { effectScope, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { closeByKeys } from './closeByKeys'

it('closes the open list alone, wherever the keyboard is, and by a code that is typed', async () => {
  const isOpen = ref(false)
  const scope = effectScope()
  scope.run(() => closeByKeys(isOpen))
  const onDialog = vi.fn()
  document.body.addEventListener('keydown', onDialog)
  const press = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

  isOpen.value = true
  await nextTick()
  press('ArrowDown')
  expect(isOpen.value).toBe(true)
  press('Escape')
  expect(isOpen.value).toBe(false)
  // Escape closed the list without reaching the body, so only ArrowDown counts.
  expect(onDialog).toHaveBeenCalledTimes(1)

  await nextTick()
  press('Escape')
  expect(onDialog).toHaveBeenCalledTimes(2)

  isOpen.value = true
  await nextTick()
  // A typed character closes the list too but, unlike Escape, travels on: whoever takes the code
  // needs its first digit. That makes the third call.
  press('6')
  expect([isOpen.value, onDialog.mock.calls.length]).toEqual([false, 3])
  scope.stop()
})
