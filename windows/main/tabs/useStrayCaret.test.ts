// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useStrayCaret } from './useStrayCaret'

// An `end` of 0 collapses the selection to a caret, 2 selects two characters; `ranges` is what
// must be left afterwards.
it.each([
  ['drops a caret that nobody types at', { focus: 'button', isShown: true, end: 0, ranges: 0 }],
  ['drops the caret of a hidden field', { focus: 'input', isShown: false, end: 0, ranges: 0 }],
  ['leaves a field in sight its caret', { focus: 'input', isShown: true, end: 0, ranges: 1 }],
  ['leaves selected text', { focus: 'button', isShown: true, end: 2, ranges: 1 }],
])('%s', async (_, { focus, isShown, end, ranges }) => {
  document.body.innerHTML = '<p>浦发银行</p><input><button></button>'
  const text = document.querySelector('p')!.firstChild!
  const focused = document.querySelector<HTMLElement>(focus)!
  // Nothing is laid out in this environment, so each case states itself whether the field is
  // visible.
  focused.checkVisibility = () => isShown
  const [tab, scope] = [ref(1), effectScope()]
  scope.run(() => useStrayCaret(() => tab.value))

  // Focus and a change of tab are separate triggers. The selection is set anew before each, as the
  // first may have removed it.
  for (const act of [() => focused.focus(), () => tab.value++]) {
    getSelection()!.setBaseAndExtent(text, 0, text, end)
    act()
    await nextTick()
    expect(getSelection()!.rangeCount).toBe(ranges)
  }
  scope.stop()
})
