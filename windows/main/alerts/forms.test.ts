/*
 * Runs the form that adds alerts and the list that shows and deletes them against a fake record
 * service. Records are put straight into the service and reach both through `alertsLoad`, so each
 * change made behind its back needs a reload. Message boxes are collected in `messages` instead of
 * being shown. The service, the messages and the loaded alerts are shared by all tests and emptied
 * before each one.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import { alertsLoad, limitMessage } from '@/app_shell/alerts/alertState'
import { passTime, service } from '@/app_shell/records/fakeService'
import { encodeBody } from '@/app_shell/records/jsonBody'
import { getreasonOptsList } from '@/dictionaries/alerts/categories'
import { buildRecord } from '@/dictionaries/alerts/records'
import { standingOf } from '@/dictionaries/alerts/thresholds'
import { useAddForm } from './useAddForm'
import { useAlertList } from './useAlertList'

const messages = vi.hoisted((): string[] => [])

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { logger: { log: vi.fn() }, fin: { quote: { getWarningResult: async () => ({}) } } },
  }),
}))
vi.mock('@/components/common/dialogs/boxes', () => ({
  showMessageBox: ({ message }: { message: string }) => messages.push(message),
}))
vi.mock('@/app_shell/records/request', async (actual) => ({
  ...(await actual<object>()),
  send: (await import('@/app_shell/records/fakeService')).send,
}))

/**
 * Created on first use, because each test starts with no records at all.
 */
const records = () => (service.records['280304'] ??= [])

const bank = {
  prod_code: '600000',
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: '浦发银行',
}

async function have(count: number, end_time = '2999-01-01') {
  for (let i = 0; i < count; i++) {
    // Ids continue from the number of records, and the threshold is "1" followed by the id: record
    // "1" is the alert at 11.
    const id = String(records().length)
    const record = buildRecord(bank, getreasonOptsList()[0]!, `1${id}`, { notices: [1], end_time })
    records().push({ id, name: 'custom_warning', value: encodeBody(record) })
  }
  await alertsLoad.reload()
}

/** Ticks so many conditions, the last on offer first. */
function formWith(count: number) {
  const form = useAddForm(() => bank, standingOf)
  for (const line of form.lines.slice(0, count).reverse()) {
    line.threshold = '5'
    form.tick(line, true)
  }
  return form
}

beforeAll(() => {
  // Just these are faked, so promises go on by themselves while waits need the clock moved by
  // hand.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] })
})
beforeEach(async () => {
  service.records = {}
  Object.assign(service, { onAnswer: () => undefined, refuses: () => false })
  messages.length = 0
  // A count of 0 adds nothing and merely reloads, so that the alerts of the previous test are
  // gone.
  await have(0)
  passTime()
  await have(0)
})

it('saves the first ticked up to the limit, and counts what was really saved', async () => {
  await have(498)
  await have(3, '2020-01-01')
  const form = formWith(4)
  // One empty threshold among the ticked lines holds back the whole form, before anything is
  // saved.
  form.lines[2]!.threshold = ''
  expect(await form.confirm()).toBe(false)
  expect([form.error, messages]).toEqual(['阈值不可为空', []])

  form.lines[2]!.threshold = '6'
  expect(await form.confirm()).toBe(true)
  expect(form.lines.slice(0, 4).map(({ outcome }) => outcome)).toEqual([
    'overLimit',
    'overLimit',
    'saved',
    'saved',
  ])
  expect(messages).toEqual(['添加预警已达到上限，成功添加2个'])

  expect(await formWith(1).confirm()).toBe(false)
  expect(messages.at(-1)).toBe(limitMessage)
  // 501 records and the two saved; the form opened at the limit added none.
  expect(records()).toHaveLength(503)
})

it('saves nothing twice: neither for a second press, nor where only the answer was lost', async () => {
  const form = formWith(1)
  // Throws once the record is stored, so the form sees a failure although the alert exists.
  service.onAnswer = (operation) => {
    if (operation === 'add') throw new Error('no answer')
  }
  // The second press comes while the first is still at work and is refused; the first still ends
  // in true.
  const ended = Promise.all([form.confirm(), form.confirm()])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await ended).toEqual([true, false])
  expect(records()).toHaveLength(1)
})

it('keeps for a security that is still to come what was given since it was chosen, and nothing else', async () => {
  const security = shallowRef<typeof bank>()
  const form = useAddForm(() => security.value, standingOf)
  // Lists the lines that were filled in or ticked. The comparison is one of texts, enough for the
  // single digits used here.
  const given = () =>
    form.lines
      .filter((line) => line.threshold > '5' || form.ticked.has(line))
      .map((line) => [line.condition.value, line.threshold, form.ticked.has(line)])
  const give = (value: string, threshold: string) => {
    const line = form.lines.find(({ condition }) => condition.value === value)!
    line.threshold = threshold
    form.tick(line, true)
  }
  give('px_up', '9')
  // Marks the start of the wait: "9" was given before it and is dropped, "8" and "7" come after it
  // and are kept.
  form.awaitSecurity()
  give('px_down', '8')
  give('turnover_ratio', '7')
  security.value = bank
  await nextTick()
  const first = [
    ['px_down', '8', true],
    ['turnover_ratio', '7', true],
  ]
  expect(given()).toEqual(first)

  give('px_up', '9')
  form.awaitSecurity()
  // A new wait clears the form at once, not only when the security arrives.
  expect(given()).toEqual([])
  form.lines[1]!.threshold = '6'
  form.tick(form.lines[0]!, true)
  // Another kind of security: a tick without a threshold and a threshold without a tick both
  // survive the change.
  security.value = { ...bank, prod_code: '510050', hq_type_code: 'EM.ETF' }
  await nextTick()
  expect(given()).toEqual([
    ['px_up', '', true],
    ['px_down', '6', false],
  ])
  // Chosen without a wait before it, so nothing is carried over.
  security.value = bank
  await nextTick()
  expect(given()).toEqual([])
})

it('lists what a deletion has left, and names it', async () => {
  await have(3)
  // Refuses one of three deletions. The other two must still go through, and the message names the
  // alert that is left by its threshold, 11.
  service.refuses = (operation, { id }) => operation === 'delete' && id === '1'
  const list = useAlertList()
  list.tickAll(true)
  await list.deleteSelected()
  expect(list.rows.map(({ id }) => id)).toEqual(['1'])
  expect(messages).toEqual(['“浦发银行 价格上涨到11元”删除失败，请稍后重试'])
})

it("shows a bell's security without its expired alerts; a filter clears the ticks", async () => {
  await have(2)
  await have(1, '2020-01-01')
  const list = useAlertList()
  list.show(bank)
  // Ticks what is listed, so the expired record "2" is not among the ticked.
  list.tickAll(true)
  expect(list.ticked.map(({ id }) => id)).toEqual(['0', '1'])
  // The filter brings the expired alert back, which makes three rows, and drops ticks made on the
  // earlier rows.
  list.filter(bank, 0)
  expect([list.rows.length, list.ticked]).toEqual([3, []])
})
