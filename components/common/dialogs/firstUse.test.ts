// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { keepKeysFor } from './firstUse'

it('types in a dialog what was pressed while it loaded, in its order', async () => {
  // Listens on the body, which a held key never reaches, since it is stopped on its way down from
  // the window.
  const heardByPage = vi.fn()
  document.body.addEventListener('keydown', heardByPage)
  // What the engine does for a key that is typed.
  document.execCommand = (_command, _shows, text) => {
    ;(document.activeElement as HTMLInputElement).value += text
    return true
  }
  const press = (key: string, held = {}) =>
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...held }),
    )

  // Resolved by hand, so the test decides when loading ends.
  let load = () => {}
  const shown = keepKeysFor(new Promise<void>((resolve) => (load = resolve))).then(() => {
    document.body.innerHTML = '<section><input /></section>'
    // Keeps the replayed keys from the body, so the count there stays at the one combination.
    document.querySelector('section')!.onkeydown = (event) => event.stopPropagation()
    document.querySelector('input')!.focus()
  })
  press('6')
  // A repeat is swallowed but not queued; otherwise the field would end with "6603".
  press('6', { repeat: true })
  press('0')
  expect(heardByPage).not.toHaveBeenCalled()
  // Combinations are not held, so this one goes straight to the page.
  press('c', { ctrlKey: true })
  expect(heardByPage).toHaveBeenCalledOnce()

  load()
  await shown
  // Faster than the keys before it.
  press('3')
  const field = document.querySelector('input')!
  await vi.waitFor(() => expect(field.value).toBe('603'))
  expect(heardByPage).toHaveBeenCalledOnce()
})

it('gives the page its keys when a dialog does not load', async () => {
  document.body.innerHTML = ''
  const heard: string[] = []
  document.body.addEventListener('keydown', ({ key }) => heard.push(key))
  const loading = keepKeysFor(Promise.reject(new Error('gone')))
  // Pressed before the rejection is handled, so it is held first; the release in the finally block
  // then sends it to the body, once.
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: '6', bubbles: true }))
  await expect(loading).rejects.toThrow('gone')
  await vi.waitFor(() => expect(heard).toEqual(['6']))
})
