// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import WarningAdd from './WarningAdd.vue'

/**
 * Hoisted because the mock factories read both while the imports are being loaded, before ordinary
 * constants exist.
 */
const { addWarning, showMessageBox } = vi.hoisted(() => ({
  addWarning: vi.fn(),
  showMessageBox: vi.fn(),
}))
vi.mock('@/app_shell/records/priceAlerts', () => ({ warningService: { addWarning } }))
vi.mock('@/app_shell/alerts/alertState', () => ({
  reloadAlerts: async () => {},
  roomForAlerts: () => 500,
}))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
vi.mock('@/market_data/live/useLiveQuotes', () => ({ useLiveQuotes: () => ({ get: () => ({}) }) }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { cache: { getMarketSummary: () => undefined } } } }),
}))

// The service answers false for a failure and an id for a success. A failure has to be told even
// though the dialog is gone; a success stays silent, so no call is recorded and the message reads
// undefined.
it.each<[string | undefined, string | false]>([
  ['预警添加失败，请稍后重试', false],
  [undefined, '7'],
])('says %s when it was closed before the service answered %s', async (message, answer) => {
  // Otherwise `lastCall` could still hold the message of the previous case.
  showMessageBox.mockClear()
  let take = (_answer: string | false) => {}
  // Keeps the request open until `take` is called, which happens after the unmount.
  addWarning.mockReturnValueOnce(new Promise((resolve) => (take = resolve)))
  const bank = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M', prod_name: '' }
  const dialog = mount(WarningAdd, {
    props: { selectCode: bank },
    global: { stubs: ['DatePicker', 'InstrumentInput', 'QuoteLine'] },
  })
  const price = dialog.get('[data-condition=px_up]')
  await price.get('input:not([type=checkbox])').setValue('12')
  await price.get('input[type=checkbox]').setValue(true)
  const [cancel, confirm] = dialog.findAll('footer button')
  await confirm!.trigger('click')
  // Lets the confirmation get as far as the service; closing earlier would test a request that was
  // never sent.
  await flushPromises()
  expect(addWarning).toHaveBeenCalled()
  await cancel!.trigger('click')
  dialog.unmount()
  take(answer)
  await flushPromises()
  expect(showMessageBox.mock.lastCall?.[0].message).toBe(message)
})
