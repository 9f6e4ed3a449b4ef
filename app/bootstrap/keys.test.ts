// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { listenToKeys, shortcuts, topicOfPress } from './keys'

const press = (which: number, modifiers: Partial<KeyboardEvent> = {}) =>
  ({ which, ...modifiers }) as KeyboardEvent

it.each([
  ['shortcuts:ctrl+s', press(83, { ctrlKey: true })],
  ['shortcuts:ctrl+f5+shift', press(116, { ctrlKey: true, shiftKey: true })],
  ['shortcuts:++ctrl', press(107, { ctrlKey: true })],
  ['shortcuts:shift+shift', press(16, { shiftKey: true })],
  ['shortcuts:1', press(97)],
  ['shortcuts:`', press(192)],
])('names a key press %s', (topic, event) => {
  expect(topicOfPress(event)).toBe(topic)
})

it('calls a combination in any order of its keys, and every press once somebody asked for all', async () => {
  listenToKeys()
  const saved = vi.fn()
  const capital = vi.fn()
  const slot = shortcuts.register('s+ctrl', saved)
  shortcuts.register('Ctrl+S', capital)
  const fire = () =>
    document.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 83, ctrlKey: true }))

  fire()
  await vi.waitFor(() => expect(saved).toHaveBeenCalledExactlyOnceWith(undefined))
  const all = vi.fn()
  shortcuts.register('', all)
  shortcuts.unregister('ctrl+s', slot)
  fire()
  await vi.waitFor(() => expect(all).toHaveBeenCalledExactlyOnceWith(expect.any(KeyboardEvent)))
  expect(saved).toHaveBeenCalledTimes(1)
  expect(capital).not.toHaveBeenCalled()
})
