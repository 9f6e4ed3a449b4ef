// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'

/**
 * Has to be initialised before the picker's import below, because the factory of vi.mock reads it.
 */
const openMessageBox = vi.fn()
// vi.mock is lifted to the top of the module, but its factory runs only when the dialogs are first
// imported. A static import of the picker would run it before the mock function exists.
vi.mock('../dialogs/boxes', () => ({ openMessageBox }))
const { default: DatePicker } = await import('./DatePicker.vue')

beforeEach(() => openMessageBox.mockClear())

it.each([
  ['2026-12-31', '2026-12-31', undefined],
  ['2027-1-1', '2026-06-01', '日期不能晚于2026-12-31'],
  ['20270101', '2026-06-01', '日期不能晚于2026-12-31'],
  ['2027/1/1', '2026-06-01', '日期不能晚于2026-12-31'],
  ['20260105', '2026-01-05', undefined],
  ['2025-12-31', '2026-06-01', '日期不能早于2026-01-01'],
])('typed "%s", the date is %s: %s', async (typed, date, message) => {
  // The handler writes each emitted date back into the props, as v-model would, so a refused date
  // shows as an unchanged prop.
  const picker = mount(DatePicker, {
    props: {
      min: '2026-01-01',
      max: '2026-12-31',
      modelValue: '2026-06-01',
      'onUpdate:modelValue': (modelValue: string) => picker.setProps({ modelValue }),
    },
  })
  const field = picker.find('input')
  await field.setValue(typed)
  await field.trigger('change')
  // The field is compared too: "20260105" must be rewritten as 2026-01-05, and a refused day must
  // give way to the old date.
  expect([picker.props('modelValue'), field.element.value]).toEqual([date, date])
  expect(openMessageBox.mock.calls.map(([box]) => box.message)).toEqual(message ? [message] : [])
  picker.unmount()
})

it('Enter on a day that was chosen under earlier bounds is no fault', async () => {
  const picker = mount(DatePicker, { props: { max: '2026-12-31', modelValue: '2027-01-01' } })
  await picker.find('input').trigger('keydown', { key: 'Enter' })
  expect(openMessageBox).not.toHaveBeenCalled()
  picker.unmount()
})
