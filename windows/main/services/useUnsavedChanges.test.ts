// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

const stored = new Map<string, unknown>()
const [subscribe, closeTab] = [vi.fn(), vi.fn()]
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ channel: { subscribe } }) }))
// Object.assign returns the Map itself, so keep is called on it and writes to the same entries as
// set.
vi.mock('@/app_shell/storage/pageStorage', () => ({
  storage: Object.assign(stored, { keep: stored.set }),
}))
const selectedId = { value: 'home' }
const selectTab = (id: string) => (selectedId.value = id)
vi.mock('../tabs', () => ({ closeTab, selectTab, tabList: { selectedId } }))
const { useUnsavedChanges } = await import('./useUnsavedChanges')
const { default: DialogHost } = await import('../dialogs/DialogHost.vue')

// The service subscribes once for the whole file. The handler is therefore read from the first
// call of subscribe, whose calls must not be cleared between tests.
effectScope().run(useUnsavedChanges)
const host = mount(DialogHost)
const close = (code: string) => subscribe.mock.calls[0]![1]({ codes: [code], id: 'tab' })
const edit = { name: '短债', searchData: 1 }

beforeEach(() => {
  stored.clear()
  closeTab.mockClear()
})

it('closes at once without an edit', () => {
  close('10210')
  expect(closeTab).toHaveBeenCalledOnce()
})

// The last column is what storage holds afterwards: saving moves the edit into the list and clears
// its key, declining only clears the key, and Escape leaves the edit and the tab alone.
it.each([
  ['保存', 1, { dataChangeSaveStorage: null, exchangeBond: { tabData: [edit], tabIndex: 0 } }],
  ['不保存', 1, { dataChangeSaveStorage: null }],
  ['Escape', 0, { dataChangeSaveStorage: edit }],
])('asks about an edit: %s', async (answer, closed, left) => {
  stored.set('dataChangeSaveStorage', edit)
  close('10210')
  await expect.poll(() => host.text(), { timeout: 10_000 }).toContain('是否保存当前组合筛选条件？')
  const button = host.findAll('button').find((each) => each.text() === answer)
  // No button is called "Escape", so button is undefined there and the key goes to the dialog
  // instead.
  await (button?.trigger('click') ?? host.find('[role=dialog]').trigger('keydown', { key: answer }))
  expect(closeTab).toHaveBeenCalledTimes(closed)
  expect(Object.fromEntries(stored)).toEqual(left)
  expect(host.text()).toBe('')
})

it('asks about several tabs one after the other, each in view', async () => {
  const answered: unknown[] = []
  for (const [id, code, key] of [
    ['a', '10210', 'dataChangeSaveStorage'],
    ['b', '10211', 'cfesBondChangeSave'],
  ] as const) {
    stored.set(key, edit)
    // Both requests come before any answer, so the second has to wait its turn.
    subscribe.mock.calls[0]![1]({ codes: [code], id })
  }
  for (const id of ['a', 'b']) {
    // Without an open dialog the text is empty and the poll goes on, even if the tab is already
    // selected.
    await expect.poll(() => host.text() && selectedId.value).toBe(id)
    await host.findAll('button').at(-1)!.trigger('click')
    answered.push(closeTab.mock.lastCall![0])
  }
  expect(answered).toEqual(['a', 'b'])
  // The tab selected before is restored only after the dialog has closed, hence the poll.
  await expect.poll(() => selectedId.value).toBe('home')
})
