// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const publish = vi.fn()
// The mock is hoisted above the imports, but its factory runs only when the module is first
// loaded. The dynamic import below therefore has to follow the line that creates publish.
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { platform: { publish } } }) }))
const { useWizardKeys } = await import('./useWizardKeys')

it('hands on what is typed beside an article, but not what a field or a menu has use for', () => {
  effectScope().run(useWizardKeys)
  document.body.innerHTML =
    '<b role="tab"></b><button></button><input /><p role="menu"><b></b></p><p role="dialog"></p>'
  // dispatchEvent answers false when a listener has called preventDefault, so false here means
  // that the page was kept from acting on the key.
  const isPressed = ({ key, target }: { key: string; target: string }) =>
    document
      .querySelector(target)!
      .dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  const presses = [
    { key: '6', target: '[role=tab]' },
    { key: 'ArrowDown', target: 'body' },
    // The cross of the article before, which was clicked.
    { key: 'Enter', target: 'button' },
    { key: '1', target: 'input' },
    { key: 'Escape', target: '[role=menu] b' },
    { key: '2', target: '[role=dialog]' },
  ]
  // ArrowDown is published and still left to the page, so it appears below although its result is
  // true.
  expect(presses.map(isPressed)).toEqual([false, true, false, true, true, true])
  const keys = publish.mock.calls.map(([, text]) => JSON.parse(text).eventKeyboard.key)
  expect(keys).toEqual(['6', 'ArrowDown', 'Enter'])
})
