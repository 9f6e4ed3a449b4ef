// @vitest-environment happy-dom
import { effectScope, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { closeByEscape } from './closeByEscape'

it('closes the open list alone, wherever the keyboard is', async () => {
  const isOpen = ref(false)
  const scope = effectScope()
  scope.run(() => closeByEscape(isOpen))
  const onDialog = vi.fn()
  document.body.addEventListener('keydown', onDialog)
  const press = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))

  isOpen.value = true
  // The watcher adds its listener only when it is flushed, a tick after the change.
  await nextTick()
  press('ArrowDown')
  expect(isOpen.value).toBe(true)
  press('Escape')
  expect(isOpen.value).toBe(false)
  // The one call is ArrowDown's. Escape was stopped at the document in the capture phase, before
  // it got to the body.
  expect(onDialog).toHaveBeenCalledTimes(1)

  // By the next tick the listener is gone, so Escape belongs to the dialog again.
  await nextTick()
  press('Escape')
  expect(onDialog).toHaveBeenCalledTimes(2)
  scope.stop()
})
