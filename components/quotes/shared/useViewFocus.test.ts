// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { leaveComposedKeys } from '@/components/common/composedKeys'
import BaseModal from '@/components/common/modal/BaseModal.vue'
import { focusPart } from './useViewFocus'

it.each([
  ['leaves the keyboard with a dialog that covers the view until that is closed', true],
  ['takes the keyboard from a dialog beside which the view can be used', false],
])('%s', async (_, mask) => {
  const chart = document.body.appendChild(document.createElement('section'))
  // A `section` takes the focus from a script only with a `tabIndex`.
  chart.tabIndex = -1
  const dialog = mount(BaseModal, {
    props: { visible: true, mask },
    slots: { default: '<input>' },
    attachTo: document.body,
  })
  const field = dialog.get('input').element
  field.focus()
  await flushPromises()

  focusPart(chart)
  // Behind a mask the request is kept, not dropped: the field holds the focus now, and the chart
  // gets it once the dialog closes.
  expect(document.activeElement).toBe(mask ? field : chart)
  await dialog.setProps({ visible: false })
  expect(document.activeElement).toBe(chart)
  dialog.unmount()
})

it('waits for a word that an input method composes', async () => {
  leaveComposedKeys()
  const [field, chart] = ['input', 'section'].map((name) => document.createElement(name))
  chart!.tabIndex = -1
  document.body.append(field!, chart!)
  // The events bubble, as real ones do, so listeners further up the document hear them too.
  const compose = (event: string) =>
    field!.dispatchEvent(new CompositionEvent(event, { bubbles: true }))
  field!.focus()
  compose('compositionstart')
  // Moving the focus now would break off the word being composed, so the field has to keep it
  // until `compositionend`.
  focusPart(chart)
  expect(document.activeElement).toBe(field)
  compose('compositionend')
  // The chart may get the focus only some time after the event, hence the wait.
  await vi.waitUntil(() => document.activeElement === chart)
})
