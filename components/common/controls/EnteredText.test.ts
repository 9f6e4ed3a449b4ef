// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import EnteredText from './EnteredText.vue'

it('keeps what is being typed when a value comes, and shows the value once the field is left', async () => {
  const box = mount(EnteredText, { props: { value: 1 } })
  const field = box.element as HTMLInputElement
  field.value = '2.5'
  // The input event marks the field as being edited; setting its value alone tells the component
  // nothing.
  await box.trigger('input')
  await box.setProps({ value: 3 })
  expect(field.value).toBe('2.5')
  await box.trigger('blur')
  expect(field.value).toBe('3')
  // After the blur, new values show at once again.
  await box.setProps({ value: 4 })
  expect(field.value).toBe('4')
})
