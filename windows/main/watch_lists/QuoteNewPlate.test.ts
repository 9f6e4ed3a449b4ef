// @vitest-environment happy-dom
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { pause } from '@/app_shell/utils/timing'
import type { OptionalGroup, WatchListService } from '@/app_shell/records/watchLists'
import { readKnown, type ReadRequest } from './sheets/reading'

/**
 * The number serves as code and id alike, so a list of securities can be compared as plain text,
 * such as "1,2,3".
 */
const share = (code: number) => ({ prod_code: String(code), finance_mic: 'XSHG', secuid: code })
/**
 * The confirm box accepts at once, so a deletion goes through without a further step. A test that
 * needs the question to stay open replaces its next call.
 */
const boxes = {
  showMessageBox: vi.fn(),
  showConfirmBox: vi.fn(({ onOk }) => onOk()),
  showTip: vi.fn(),
}
const api = {
  os: { getSystemInfo: () => ({ platform: 'linux' }) },
  sa: { track: vi.fn() },
  individual: { updateOptional: vi.fn() },
  platform: { showDialog: vi.fn(async () => ({ filePaths: ['list.xls'] })) },
  fs: { readFile: async () => new TextEncoder().encode('code\n91\n92\n91\n93\n1\n94') },
  fin: {
    cache: {
      // The sheet above has six rows under its caption: 91, 92, 91, 93, 1 and 94. This list lacks
      // 94, and the lookup below answers for 92 and 91 alone, in that order, so an import can
      // bring in two securities at most.
      getAllProductList: () => [1, 91, 92, 93].map(share),
      getWizardData: vi.fn(),
      getHqTypeCode: async () => 'ESA.M',
      getProductList: () => [],
    },
    plate: { getSecurityByHsCode: async () => [92, 91].map(share) },
  },
}
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api }) }))
vi.mock('@/components/common/dialogs/boxes', () => boxes)

/** Reads on the test's own thread. */
class ReadingThread extends EventTarget {
  postMessage(request: ReadRequest) {
    // Listeners run before postMessage returns, so whoever wants the answer has to listen before
    // posting.
    this.dispatchEvent(new MessageEvent('message', { data: readKnown(request) }))
  }
  terminate() {}
}
vi.stubGlobal('Worker', ReadingThread)

/**
 * Loaded here and not by static imports: those would run before api, boxes and the Worker stub are
 * set, and the mock factories read these constants as soon as a module asks for them.
 */
const { watchListService } = await import('@/app_shell/records/watchLists')
const { useOptionalsStore } = await import('@/app_shell/store/optionals')
const { useQuotesStore } = await import('@/app_shell/store/quotes')
const { useRootStore } = await import('@/app_shell/store/root')
const { default: InputFrame } = await import('@/components/quotes/search/InputFrame.vue')
const { default: QuoteNewPlate } = await import('./QuoteNewPlate.vue')

HTMLElement.prototype.showPopover = () => {}

let isRefusing: boolean
/**
 * What the service holds. The callback in show is handed over by load, so nothing can be changed
 * before the groups were loaded once.
 */
let groups: OptionalGroup[]
let show: (groups: OptionalGroup[]) => void
/**
 * Refuses before it edits, so a refusal leaves groups as they were; being async, it rejects
 * instead of throwing at its caller. Otherwise the edit yields a new list, which show passes on at
 * once.
 */
async function change(edit: (groups: OptionalGroup[]) => OptionalGroup[]) {
  if (isRefusing) throw new Error('No')
  groups = edit(groups)
  show(groups)
}
/**
 * Copies the group with this id and hands on the others as they are. An unknown id changes no
 * group, yet show is still called.
 */
const changeOne = (id: string, edit: (group: OptionalGroup) => Partial<OptionalGroup>) =>
  change((all) => all.map((group) => (group.id === id ? { ...group, ...edit(group) } : group)))
// Overwrites the methods on the real service object, so modules that import it get these. The name
// doubles as the id of a new group, and sort expects the ids of all groups: one left out would be
// lost.
Object.assign(watchListService, {
  load: async (tell: typeof show) => (show = tell)(groups),
  // The edit runs on the items that the service holds when the save arrives, not on a copy that
  // the caller took earlier.
  save: (id, edit, added = []) => changeOne(id, ({ items }) => ({ items: edit(items, added) })),
  async add(name, items = []) {
    await change((all) => [...all, { id: name, name, items: [...items] }])
    return name
  },
  rename: (id, name) => changeOne(id, () => ({ name })),
  sort: (ids) => change((all) => ids.map((id) => all.find((group) => group.id === id)!)),
  remove: (id) => change((all) => all.filter((group) => group.id !== id)),
} satisfies WatchListService)
const { add: addGroup } = watchListService

let manager: VueWrapper
const [GROUPS, MEMBERS] = ['[aria-label=我的板块]', '[aria-label=成份股]']
/**
 * Joins the text of the first child element of each match, as in "自选股,b" for two selected groups.
 * Without a match it gives an empty text.
 */
const texts = (selector: string) =>
  manager
    .findAll(`${selector} > :first-child`)
    .map((each) => each.text())
    .join()
const all = (list: string) => texts(`${list} li`)
const selected = (list: string) => texts(`${list} li[aria-selected=true]`)
const click = (list: string, index: number, keys = {}) =>
  manager.findAll(`${list} li`)[index]!.trigger('click', keys)
/**
 * Finds by the exact caption. Despite the assertion it gives undefined where there is no such
 * button, and several tests rely on that to see which caption is shown.
 */
const button = (caption: string, within = '.groups') =>
  manager.findAll(`${within} button`).find((each) => each.text() === caption)!
const press = (caption: string, within?: string) =>
  button(caption, within).trigger('click').then(flushPromises)

async function giveName(name: string) {
  await manager.find('#group-name').setValue(name)
  await manager.find('form').trigger('submit')
  await flushPromises()
  // Keys are kept until a new group is there.
  await pause()
}

/** Where the list scrolls by itself, its rows are entered, and nothing is dragged over them. */
async function drag(list: string, from: number, clientY: number, heard = 'dragover') {
  const row = manager.findAll(`${list} li`)[from]!
  await row.trigger('dragstart')
  // The event goes to the list and not to a row, so the place follows from clientY at 25 pixels a
  // row: 75 drops before the row with index 3, and a negative value lies above the list.
  await manager.find(list).trigger(heard, { clientY })
  await row.trigger('dragend')
  await flushPromises()
}

/** What happens between the entry of a code and its answer comes in between. */
async function add(code: number, meanwhile?: () => Promise<unknown>) {
  const { vm } = manager.findComponent(InputFrame)
  vm.$emit('choosing', Promise.resolve(undefined))
  await meanwhile?.()
  vm.$emit('dblclick', share(code))
  await flushPromises()
}

/**
 * While an import runs the button bears another caption, so it has ended when this one can be
 * found again. Reading takes longer than flushPromises waits, hence the poll.
 */
const importFile = async () => {
  await press('导入', '.members')
  await press('选择文件', '.members')
  await expect.poll(() => button('选择文件', '.members'), { timeout: 10_000 }).toBeDefined()
}

beforeEach(async () => {
  setActivePinia(createPinia())
  // Forgets the recorded calls but keeps the implementations, so the confirm box still accepts. An
  // implementation that a test sets for good has to be restored by that test.
  vi.clearAllMocks()
  // Nothing is laid out here, so the height has to be given: 375 pixels, which are fifteen rows of
  // 25.
  vi.spyOn(HTMLUListElement.prototype, 'clientHeight', 'get').mockReturnValue(15 * 25)
  isRefusing = false
  const items = Array.from({ length: 40 }, (_, index) => share(index))
  // Groups a to f hold 1, 2 and 3 each. The default group comes first with 40 members, 0 to 39,
  // which is enough to scroll through. All this has to be there before the store loads and the
  // component is mounted.
  groups = [...'abcdef'].map((name) => ({ id: name, name, items: [1, 2, 3].map(share) }))
  groups.unshift({ id: '0', name: '自选股', items })
  await useOptionalsStore().getData()
  manager = mount(QuoteNewPlate)
})

// Fifteen rows are in view. PageDown goes from row 0 to the last one in view, 14, then a full page
// on to 29 with row 15 at the top; a third stops at 39, the last row, with 40 - 15 = 25 at the
// top. PageUp from 29 goes to the first row in view, 15, without scrolling.
it.each([
  ['PageDown', '14', 0],
  ['PageDown PageDown', '29', 15],
  ['PageDown PageDown PageDown', '39', 25],
  ['PageDown PageDown PageUp', '15', 15],
  ['PageDown ArrowDown', '15', 1],
  ['ArrowUp', '0', 0],
])('walks by %s to row %s', async (keys, row, top) => {
  const list = manager.find(MEMBERS)
  for (const key of keys.split(' ')) await list.trigger('keydown', { key })
  expect([selected(MEMBERS), list.element.scrollTop / 25]).toEqual([row, top])
})

it('guards the default group, and selects the one above the last run of deleted groups', async () => {
  await click(GROUPS, 0, { ctrlKey: true })
  await click(GROUPS, 2, { ctrlKey: true })
  expect(selected(GROUPS)).toBe('自选股,b')
  expect(button('删除').attributes()).toHaveProperty('disabled')
  // The default group is part of the selection, so the drag must move nothing, not even b.
  await drag(GROUPS, 2, 500)
  expect(all(GROUPS)).toBe('自选股,a,b,c,d,e,f')

  // Selects b and c as one run and e as another. Once they are gone, d stood right above the last
  // run and becomes the selected group.
  await click(GROUPS, 2)
  await click(GROUPS, 3, { shiftKey: true })
  await click(GROUPS, 5, { metaKey: true })
  await press('删除')
  expect([all(GROUPS), selected(GROUPS)]).toEqual(['自选股,a,d,f', 'd'])
  // Even a drop above the list leaves the default group first: f lands right below it.
  await drag(GROUPS, 3, -50)
  expect(all(GROUPS)).toBe('自选股,f,a,d')
})

it('renames the selected group, not the one clicked last', async () => {
  // The second Ctrl-click takes b out of the selection again, so a is selected although b was
  // clicked last.
  await click(GROUPS, 1)
  await click(GROUPS, 2, { ctrlKey: true })
  await click(GROUPS, 2, { ctrlKey: true })
  await press('重命名')
  for (const [name, tip] of [
    ['', '请输入板块名称！'],
    ['自选股', '名称重复，请重新输入'],
  ]) {
    await giveName(name!)
    expect(manager.find('form p').text()).toBe(tip)
  }
  // The group gets the name that it already has, which must not count as a duplicate of itself.
  await giveName('a')
  await press('重命名')
  // Nine characters are given; the list shows eight of them and three dots.
  await giveName('一二三四五六七八九')
  expect(all(GROUPS)).toMatch(/^自选股,一二三四五六七八\.\.\.,b,/)
})

it('gives the search the keyboard when it opens, and after a new group', async () => {
  // Only an element within the document can take the focus, so this manager is attached to the
  // body, and unmounted at the end lest it stay there for later tests.
  manager = mount(QuoteNewPlate, { attachTo: document.body })
  await flushPromises()
  const search = manager.find('[placeholder=添加成份股]').element
  expect(document.activeElement).toBe(search)
  await press('新建')
  expect(document.activeElement).not.toBe(search)
  await giveName('新')
  expect(document.activeElement).toBe(search)
  manager.unmount()
})

it('searches for a code that is typed on a row or a button, but not for a name', async () => {
  manager = mount(QuoteNewPlate, { attachTo: document.body })
  const search = manager.find<HTMLInputElement>('[placeholder=添加成份股]').element
  // With a text already in the field, the test can tell that a typed key replaces it: "6" is
  // expected, not "old6".
  search.value = 'old'
  for (const [from, key] of [
    [manager.find(GROUPS), '6'],
    [button('置顶', '.members'), '7'],
  ] as const) {
    ;(from.element as HTMLElement).focus()
    await from.trigger('keydown', { key })
    expect([document.activeElement, search.value]).toEqual([search, key])
  }
  // A digit may well be part of a name, so the search has to keep the "7" from before.
  await press('新建')
  await manager.find('#group-name').trigger('keydown', { key: '8' })
  expect(search.value).toBe('7')
  manager.unmount()
})

it('closes by Escape once the search is empty', async () => {
  const field = manager.find('[placeholder=添加成份股]')
  await field.setValue('60')
  const seen: [text: string, closings: number][] = []
  for (let time = 0; time < 2; time++) {
    await field.trigger('keydown', { key: 'Escape' })
    const { value } = field.element as HTMLInputElement
    seen.push([value, manager.emitted('close')?.length ?? 0])
  }
  // The first Escape only empties the field; the second finds it empty and closes.
  expect(seen).toEqual([
    ['', 0],
    ['', 1],
  ])
})

it.each([
  ['77', undefined],
  ['77,78', [share(77), share(78)]],
])('begins a new group with %s, for which it was opened', async (members, items) => {
  // Opened this way, the form for the name is there without a press on its button. The items take
  // precedence over the single code, and they go into the first new group alone: the next one
  // begins empty.
  manager = mount(QuoteNewPlate, { props: { newPlateShow: true, code: share(77), items } })
  await giveName('新')
  expect([selected(GROUPS), all(MEMBERS)]).toEqual(['新', members])
  await press('新建')
  await giveName('空')
  expect([selected(GROUPS), all(MEMBERS)]).toEqual(['空', ''])
})

it('adds each code to the group in which it was entered', async () => {
  // This mock answers nothing by itself, so both lookups stay open while the selection moves on to
  // the third group. Each is then answered through the callback in its second argument, and 51 and
  // 52 must still reach the groups in which they were typed.
  const { getWizardData } = api.fin.cache
  const field = manager.find('[placeholder=添加成份股]')
  for (const group of [1, 2]) {
    await click(GROUPS, group)
    await field.setValue(`5${group}`)
    await field.trigger('keydown', { key: 'Enter' })
  }
  await click(GROUPS, 3)
  for (const [{ inputKey }, answer] of getWizardData.mock.calls)
    answer([share(Number(inputKey))], false)
  await flushPromises()
  const members: string[] = []
  for (const group of [1, 2, 3]) {
    await click(GROUPS, group)
    members.push(all(MEMBERS))
  }
  expect(members).toEqual(['1,2,3,51', '1,2,3,52', '1,2,3'])
})

it.each([false, true])(
  'adds a code that was entered before it is closed (and reopened: %s)',
  async (isReopened) => {
    const isHidden = () => manager.attributes('style')!.includes('display: none')
    const field = manager.find('[placeholder=添加成份股]')
    await field.setValue('51')
    await field.trigger('keydown', { key: 'Enter' })
    await field.trigger('keydown', { key: 'Escape' })
    // The window vanishes at once, but its closing is announced only after the pending code was
    // answered and added. Reopening in between shows it again and cancels that announcement.
    expect([isHidden(), manager.emitted('close')]).toEqual([true, undefined])
    if (isReopened) useQuotesStore().setShowNewPlate({ newPlateShow: false })
    api.fin.cache.getWizardData.mock.lastCall![1]([share(51)], false)
    await flushPromises()
    expect(all(MEMBERS).split(',')).toContain('51')
    expect([isHidden(), manager.emitted('close')?.length]).toEqual(
      isReopened ? [false, undefined] : [true, 1],
    )
  },
)

it.each([
  ['a button', () => button('新建')],
  ['the search', () => manager.find('[placeholder=添加成份股]')],
])('adds what is typed on %s right after a name to the new group', async (_, target) => {
  manager = mount(QuoteNewPlate, { attachTo: document.body })
  document.execCommand = vi.fn()
  let answer = () => {}
  // Holds the new group back until answer is called, which leaves time to type while it is
  // awaited.
  vi.spyOn(watchListService, 'add').mockImplementationOnce(async (name) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return addGroup(name)
  })
  await press('新建')
  await giveName('新')
  const heard = vi.fn()
  target().element.addEventListener('keydown', heard)
  await target().trigger('keydown', { key: '6' })
  // The key is stopped before it reaches its target, and typed into the search once the group
  // exists. Otherwise it would go to the group that was selected before.
  expect(heard).not.toHaveBeenCalled()
  expect(document.execCommand).not.toHaveBeenCalled()
  answer()
  await vi.waitFor(() =>
    expect(document.execCommand).toHaveBeenCalledWith('insertText', false, '6'),
  )
  expect(selected(GROUPS)).toBe('新')
  manager.unmount()
})

it('types no code into the group before when the new one does not come', async () => {
  manager = mount(QuoteNewPlate, { attachTo: document.body })
  document.execCommand = vi.fn()
  let refuse = () => {}
  vi.spyOn(watchListService, 'add').mockImplementationOnce(
    () => new Promise((_, reject) => (refuse = () => reject(new Error('refused')))),
  )
  await press('新建')
  await giveName('新')
  const search = manager.find('[placeholder=添加成份股]')
  await search.trigger('keydown', { key: '6' })
  refuse()
  const heard = vi.fn()
  search.element.addEventListener('keydown', heard)
  // Tries keys until one reaches the field, which shows that they are no longer held back after
  // the refusal. The "6" typed before must be dropped, not typed late.
  await vi.waitFor(async () => {
    await search.trigger('keydown', { key: '5' })
    expect(heard).toHaveBeenCalled()
  })
  expect(document.execCommand).not.toHaveBeenCalledWith('insertText', false, '6')
  manager.unmount()
})

it('keeps the group that its user works on when others come from elsewhere', async () => {
  await click(GROUPS, 1)
  // Added without a call of show, so the window hears of this group only with the next change,
  // that of add(4). The selection has to stay on a.
  groups.push({ id: '远', name: '远', items: [] })
  await add(4)
  expect([selected(GROUPS), all(MEMBERS)]).toEqual(['a', '1,2,3,4'])
  expect(all(GROUPS)).toContain('远')
})

it.each([
  ['删除', '.groups', '自选股,b,c,d,e,f,新', '1,2,3'],
  ['清空', '.members', '自选股,a,b,c,d,e,f,新', ''],
])('does %s to the group that it asked about', async (caption, column, left, members) => {
  let accept = () => {}
  // Leaves the question open, so that another group is created and selected before the user
  // agrees.
  boxes.showConfirmBox.mockImplementationOnce(({ onOk }) => (accept = onOk))
  await click(GROUPS, 1)
  await press(caption, column)
  // A new one was awaited, and is selected when it comes.
  await press('新建')
  await giveName('新')
  accept()
  await flushPromises()
  expect(all(GROUPS)).toBe(left)
  // After the deletion b has moved up to this place, with its members untouched; after the
  // emptying a is still here, without any.
  await click(GROUPS, 1)
  expect(all(MEMBERS)).toBe(members)
})

it('adds a security once, and moves several in the order of their group', async () => {
  await click(GROUPS, 1)
  // 4 is new and becomes selected. 2 is there already, so neither the list nor the selection
  // changes.
  for (const code of [4, 2]) await add(code)
  expect([all(MEMBERS), selected(MEMBERS)]).toEqual(['1,2,3,4', '4'])
  await click(MEMBERS, 1, { ctrlKey: true })
  await press('置顶', '.members')
  expect(all(MEMBERS)).toBe('2,4,1,3')
  // 2 and 4 are both selected and move together: dropped before 3, they leave 1,2,4,3.
  await drag(MEMBERS, 0, 75, 'dragenter')
  expect(all(MEMBERS)).toBe('1,2,4,3')
  await press('删除', '.members')
  expect(all(MEMBERS)).toBe('1,3')
})

it('leaves what its user picks while a change is saved', async () => {
  const { save } = watchListService
  let answer = () => {}
  const slow = vi.spyOn(watchListService, 'save').mockImplementation(async (...change) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return save(...change)
  })
  // Unlike the implementations for one call, this one would stay and hold up the saves of later
  // tests.
  onTestFinished(() => void slow.mockRestore())
  await click(GROUPS, 1)
  const changes = [() => add(4), () => press('删除', '.members')]
  const picked: string[] = []
  // Each round picks another row before the save is answered. First 2 stays selected although 4 is
  // added; then 2 is being deleted while 3 is picked, and 3 stays.
  for (const [index, change] of changes.entries()) {
    await change()
    await click(MEMBERS, index + 1)
    answer()
    await flushPromises()
    picked.push(`${selected(MEMBERS)} of ${all(MEMBERS)}`)
  }
  expect(picked).toEqual(['2 of 1,2,3,4', '3 of 1,3,4'])
})

it('leaves what its user picks while a code is looked up', async () => {
  await click(GROUPS, 1)
  // The click falls between entry and answer, so 2 stays selected. The next code comes without a
  // click and is selected itself.
  await add(4, () => click(MEMBERS, 1))
  expect(selected(MEMBERS)).toBe('2')
  await add(5)
  expect(selected(MEMBERS)).toBe('5')
})

it.each([
  ['below', '1,2,3,91,92'],
  ['above', '91,92,1,2,3'],
])('imports %s the others, in the order of the file', async (position, members) => {
  useRootStore().business.position = position
  await click(GROUPS, 1)
  await importFile()
  expect(all(MEMBERS)).toBe(members)
  // Two of six rows came in. The failed four are the second 91, the 93 that the lookup does not
  // return, the 1 that the group holds and the unknown 94.
  expect(boxes.showTip.mock.calls).toEqual([[{ tip: '成功导入文件。2只导入成功/4只导入失败。' }]])
})

it('keeps nobody in the import while the service saves it', async () => {
  const { save } = watchListService
  let answer = () => {}
  vi.spyOn(watchListService, 'save').mockImplementationOnce(async (...change) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return save(...change)
  })
  await click(GROUPS, 1)
  await press('导入', '.members')
  await press('选择文件', '.members')
  await vi.waitFor(() => expect(watchListService.save).toHaveBeenCalled(), 10_000)
  // Closes the import while its save is pending. It still ends in the group where it began, a, and
  // reports once, although b is shown by then.
  await manager.get('[aria-label=导入成份股] [aria-label=关闭]').trigger('click')
  expect(button('正在导入…', '.members')).toBeUndefined()
  await click(GROUPS, 2)
  answer()
  await flushPromises()
  expect([all(MEMBERS), boxes.showTip.mock.calls.length]).toEqual(['1,2,3', 1])
  await click(GROUPS, 1)
  expect(all(MEMBERS)).toBe('1,2,3,91,92')
})

it('says that it imports once there is a file', async () => {
  let choose = (_answer: { filePaths: string[] }) => {}
  // Keeps the file dialog open. Until a file is chosen the caption must stay, and an empty choice
  // ends the import without a word.
  api.platform.showDialog.mockReturnValueOnce(new Promise((resolve) => (choose = resolve)))
  await press('导入', '.members')
  await press('选择文件', '.members')
  expect(button('选择文件', '.members')).toBeDefined()
  choose({ filePaths: [] })
  await flushPromises()
  expect(boxes.showTip).not.toHaveBeenCalled()
})

it.each<[string, () => Promise<unknown>]>([
  ['a new group', () => press('新建').then(() => giveName('新'))],
  ['a new name', () => press('重命名').then(() => giveName('新'))],
  ['a deleted group', () => press('删除')],
  ['a moved group', () => drag(GROUPS, 1, 100)],
  ['an added security', () => add(9)],
  ['a deleted security', () => press('删除', '.members')],
  ['an emptied group', () => press('清空', '.members')],
  ['a moved security', () => press('置底', '.members')],
  ['an import', importFile],
])('says so when the service refuses %s, and changes nothing', async (_, edit) => {
  await click(GROUPS, 1)
  // Taken before the service starts to refuse, to be compared with the data after the failed edit.
  const before = JSON.stringify(useOptionalsStore().data)
  isRefusing = true
  await edit()
  expect(boxes.showMessageBox).toHaveBeenCalledOnce()
  expect(boxes.showTip).not.toHaveBeenCalled()
  expect(JSON.stringify(useOptionalsStore().data)).toBe(before)
})

it('refuses the name of a group that is still awaited, which comes after others have moved', async () => {
  let answer = () => {}
  vi.spyOn(watchListService, 'add').mockImplementationOnce(async (name) => {
    await new Promise<void>((resolve) => (answer = resolve))
    return addGroup(name)
  })
  // The first round leaves its group pending and the second asks for the same name, so names that
  // are still awaited must count as taken, too.
  for (let time = 0; time < 2; time++) {
    await press('新建')
    await giveName('迟到')
  }
  expect(manager.find('form [role=status]').text()).toBe('名称重复，请重新输入')
  await click(GROUPS, 1)
  // The order changes while the group is awaited: a drops before c. The late group then has to
  // join the new order at its end.
  await drag(GROUPS, 1, 75)
  answer()
  await flushPromises()
  expect(all(GROUPS)).toBe('自选股,b,a,c,d,e,f,迟到')
})
