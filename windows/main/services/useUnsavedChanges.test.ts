// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const stored = new Map<string, unknown>()
const [subscribe, closeTab, updateAllTabs] = [vi.fn(), vi.fn(), vi.fn(async () => true)]
vi.mock('@/app_shell/zuf', () => ({ zuf: { channel: { subscribe } } }))
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage: stored }))
vi.mock('@/app_shell/records/arbitrageTemplates', () => ({
  arbitrageTemplateService: { updateAllTabs },
}))
vi.mock('../tabs', () => ({ closeTab }))
const { useUnsavedChanges } = await import('./useUnsavedChanges')
const { default: DialogHost } = await import('../dialogs/DialogHost.vue')

effectScope().run(useUnsavedChanges)
const host = mount(DialogHost)
const close = (code: string) => subscribe.mock.calls[0]![1]({ codes: [code], id: 'tab' })
const edit = { name: '短债', searchData: 1 }

beforeEach(() => {
  stored.clear()
  closeTab.mockClear()
})

it('closes at once without an edit, and writes the arbitrage templates', () => {
  close('10210')
  expect(updateAllTabs).not.toHaveBeenCalled()
  close('10403')
  expect(updateAllTabs).toHaveBeenCalledOnce()
  expect(closeTab).toHaveBeenCalledTimes(2)
})

it.each([
  ['保存', 1, { dataChangeSaveStorage: null, exchangeBond: { tabData: [edit], tabIndex: 0 } }],
  ['不保存', 1, { dataChangeSaveStorage: null }],
  ['Escape', 0, { dataChangeSaveStorage: edit }],
])('asks about an edit: %s', async (answer, closed, left) => {
  stored.set('dataChangeSaveStorage', edit)
  close('10210')
  await expect.poll(() => host.text(), { timeout: 10_000 }).toContain('是否保存当前组合筛选条件？')
  const button = host.findAll('button').find((each) => each.text() === answer)
  await (button?.trigger('click') ?? host.find('[role=dialog]').trigger('keydown', { key: answer }))
  expect(closeTab).toHaveBeenCalledTimes(closed)
  expect(Object.fromEntries(stored)).toEqual(left)
  expect(host.text()).toBe('')
})
