// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { getreasonOptsList } from '@/dictionaries/alerts/categories'
import { buildRecord } from '@/dictionaries/alerts/records'
import EditRow from './EditRow.vue'

const { updateWarning, showMessageBox } = vi.hoisted(() => ({
  updateWarning: vi.fn(),
  showMessageBox: vi.fn(),
}))
vi.mock('@/app_shell/records/priceAlerts', () => ({ warningService: { updateWarning } }))
vi.mock('@/app_shell/alerts/alertState', () => ({ reloadAlerts: async () => {} }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { quote: { getReal: async () => ({}) } } } }),
}))

/**
 * The row opens with the threshold "11" and an end far in the future, so any other typed number is
 * a change to save.
 */
function openRow() {
  const bank = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M', prod_name: '' }
  const terms = { notices: [1], end_time: '2999-01-01' }
  const record = buildRecord(bank, getreasonOptsList()[0]!, '11', terms)
  const alert = { ...record, id: '1', isUpdate: false, warning_content: '' }
  return mount(EditRow, { props: { alert }, global: { stubs: ['DatePicker'] } })
}

// A number input gives an empty value for a text such as "12-", so the value alone cannot tell it
// from an empty field; `badInput` can.
it('calls "12-" no number, not empty', async () => {
  const row = openRow()
  const input = row.get('input')
  // As the engine tells of such a text.
  Object.defineProperty(input.element, 'validity', { value: { badInput: true } })
  await input.setValue('')
  await row.get('.actions button').trigger('click')
  await flushPromises()
  expect(showMessageBox).toHaveBeenCalledWith({ message: '输入无效' })
})

// The row may report "done" only when what was saved is also what stands in the input. Here "12"
// is answered while "13" is typed, and "14" is entered while "13" is being saved, so "done" has to
// wait for the third answer.
it('keeps what is typed, and saves what is entered, while an earlier change is being saved', async () => {
  const row = openRow()
  const save = () => row.get('.actions button').trigger('click')
  // One resolver for each request, in order of sending; `shift` answers the oldest.
  const saved: ((isSaved: boolean) => void)[] = []
  updateWarning.mockImplementation(() => new Promise((resolve) => saved.push(resolve)))

  await row.get('input').setValue('12')
  await save()
  await flushPromises()
  await row.get('input').setValue('13')
  saved.shift()!(true)
  await flushPromises()
  expect(row.emitted('done')).toBeUndefined()

  await save()
  await row.get('input').setValue('14')
  // Entered while the request for "13" is still open: it must neither be lost nor overtake that
  // one.
  await row.get('input').trigger('keydown', { key: 'Enter' })
  // Each turn checks the latest request before answering it, which shows that "14" is sent after
  // "13" has been answered.
  for (const value of ['13', '14']) {
    await flushPromises()
    expect(updateWarning.mock.lastCall![0].warning_value).toBe(value)
    saved.shift()!(true)
  }
  await flushPromises()
  expect(row.emitted('done')).toHaveLength(1)
})
