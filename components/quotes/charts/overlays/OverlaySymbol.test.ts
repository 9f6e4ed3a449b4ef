// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { samples } from '../samples'
import type { OverlayList } from './overlayList'

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: {} }) }))
const { default: InputFrame } = await import('../../search/InputFrame.vue')
const { default: OverlaySymbol } = await import('./OverlaySymbol.vue')

// Replaced by a function that does nothing, so that mounting doesn't depend on popovers in the
// test DOM.
HTMLElement.prototype.showPopover = () => {}

it('leaves the next code to whoever types it while the one before is added', async () => {
  const add = vi.fn()
  // Only what the dialog needs here: an empty list with room for five, whose add merely counts its
  // calls.
  const list = { add, items: [], most: 5 } as unknown as OverlayList
  const dialog = mount(OverlaySymbol, {
    props: { list, asked: 1 },
    global: {
      plugins: [createPinia()],
      stubs: { OverlayPicker: { template: '<div><slot /></div>' } },
    },
  })
  const [field, input] = [dialog.getComponent(InputFrame), dialog.get('input')]
  await input.setValue('60')
  // A double click adds the share but leaves the "60" typed meanwhile in the field.
  field.vm.$emit('dblclick', samples.share)
  expect([add.mock.calls.length, field.vm.text]).toEqual([1, '60'])
  // A single click adds too, which makes two calls, and empties the field.
  field.vm.$emit('click', samples.share)
  expect([add.mock.calls.length, field.vm.text]).toEqual([2, ''])
})
