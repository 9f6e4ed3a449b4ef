/*
 * Drives one layout edit at a time against a mocked layout service that stores five columns, with
 * real stores and dictionaries behind it. Picks go in by position among the lines shown, an action
 * runs, and the order is read back from all columns, the hidden row numbers included. The expected
 * ids, such as 9-3, depend on the order of the field dictionaries, so regrouping those breaks
 * these cases.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { plain } from '@/components/common/rows/usePicks'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { entriesOf, offeredEntries } from './fieldEntries'
import { useFieldEdit } from './useFieldEdit'

/**
 * The mock factories below are hoisted above the imports, so what they hand out must be hoisted
 * too.
 */
const { service, showMessageBox } = vi.hoisted(() => ({
  service: { getFieldsByCategory: vi.fn(), updateFieldsByCategory: vi.fn(), whenRead: vi.fn() },
  showMessageBox: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
vi.mock('@/app_shell/records/boardLayouts', () => ({ boardFieldService: service }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))

const ctrl = { ...plain, ctrlKey: true }
const shift = { ...plain, shiftKey: true }
const offer = (name: string) => offeredEntries.find((entry) => entry.name === name)!
const stored = ['', '代码', '名称', '现价', '涨跌'].map((name) => offer(name).field)

type Edit = ReturnType<typeof useFieldEdit>
/**
 * The row numbers have an empty caption and are written as #, which shows where the hidden column
 * ends up.
 */
const order = ({ chosen }: Edit) => chosen.all.value.map(({ name }) => name || '#').join(' ')

beforeEach(() => {
  setActivePinia(createPinia())
  // Resetting drops return values as well, so it has to come before the stored layout is set.
  // whenRead then returns undefined, and the edit loads just once, synchronously.
  vi.resetAllMocks()
  service.getFieldsByCategory.mockReturnValue({ fields: stored, fixedColumnLen: 3 })
})

// Positions leave out the row numbers: position 0 is 代码, at index 1 of all columns. Moving it up
// therefore puts it before #. Picks land in the order of picking, so [3, 2] gives 涨跌 before 现价.
// With every line picked moveDown does nothing, and a needed column among the picks blocks the
// whole deletion.
it.each([
  ['moveUp', [0], '代码 # 名称 现价 涨跌'],
  ['moveUp', [3, 2], '# 代码 涨跌 现价 名称'],
  ['moveDown', [1], '# 代码 现价 名称 涨跌'],
  ['moveDown', [3], '# 代码 名称 现价 涨跌'],
  ['moveDown', [3, 2, 1, 0], '# 代码 名称 现价 涨跌'],
  ['toTop', [3, 1], '涨跌 名称 # 代码 现价'],
  ['toTop', [], '# 代码 名称 现价 涨跌'],
  ['toBottom', [2, 0], '# 名称 涨跌 现价 代码'],
  ['deleteField', [2], '# 代码 名称 涨跌'],
  ['deleteField', [2, 1], '# 代码 名称 现价 涨跌'],
] as const)('%s of %j gives %s', (action, positions, expected) => {
  const edit = useFieldEdit({ category: 1010 })
  for (const position of positions) edit.chosen.picks.pick(position, ctrl)
  edit.chosen[action]()
  expect(order(edit)).toBe(expected)
  expect(edit.isChanged()).toBe(expected !== '# 代码 名称 现价 涨跌')
})

// Unlike toTop, a drag works on the shown lines, and their setter puts the row numbers back at
// their old index. So # stays first here.
it('drags a column to the top of those that it shows', () => {
  const edit = useFieldEdit({ category: 1010 })
  edit.chosen.picks.grab(3)
  edit.chosen.moveBehind(-1)
  expect(order(edit)).toBe('# 涨跌 代码 名称 现价')
})

it('tells apart columns of one field, and keeps one that is not offered', () => {
  const edit = useFieldEdit({ category: 1010 })
  edit.revert()
  const { fields, fixedColumnLen } = findBoardSet(1010)
  // The row numbers have no line.
  expect(edit.chosen.shown.value).toHaveLength(fields.length - 1)
  expect(edit.colNum.value).toBe(fixedColumnLen)
  // This holds only if each built-in column takes up an offer of its own, also where two share a
  // field id.
  expect(edit.candidates.count.value).toBe(offeredEntries.length - fields.length)
  expect(service.updateFieldsByCategory).not.toHaveBeenCalled()
  const value = entriesOf(findBoardSet(9000).fields).find(({ field }) => field.id === 'last_px')
  expect(value).toMatchObject({ name: '净值', group: 0 })
})

it('adds ranges within a group, and ends a search with a click', () => {
  const edit = useFieldEdit({ category: 1010 })
  const { candidates } = edit
  candidates.pick(offer('平盘家数'))
  // Shift counts as a plain click here, since the last pick was in group 9. The next shift pick
  // stays in group 1 and spans 1-4 to 1-7; what lies between is already in the layout and so not
  // free.
  candidates.pick(offer('涨幅%'), shift)
  candidates.pick({ id: '1-7', name: '' }, shift)
  edit.addField()
  expect(edit.chosen.all.value.slice(5).map(({ id }) => id)).toEqual(['1-4', '1-7'])

  candidates.search('家数')
  expect(candidates.treeData.value).toMatchObject(
    ['股票', '指数'].map((name) => ({ name, isExpand: true })),
  )
  expect(candidates.pick(offer('平盘家数'))).toBe(11)
  expect(candidates.searchKeyWord.value).toBe('')
  expect(candidates.treeData.value.filter(({ isExpand }) => isExpand)).toMatchObject([{ id: 9 }])
  expect(candidates.pickedIds.value).toEqual(['9-3'])
})

it('saves for every watch list that is ticked, and says when it could not', async () => {
  const group = (id: string) => ({ id, name: id, items: [] })
  // The keys differ from the ids on purpose: the edit names lists by key, but layouts are stored
  // by id.
  useOptionalsStore().data = { default: group('1'), a: group('2'), b: group('3') }
  const edit = useFieldEdit({ category: 'optional', blockCode: 'a' })
  edit.alsoFor.value = ['b']
  service.updateFieldsByCategory.mockRejectedValueOnce(new Error('down'))
  expect(await edit.save()).toBe(false)
  expect(showMessageBox).toHaveBeenCalledOnce()
  expect(await edit.save()).toBe(true)
  const layout = { fields: stored, fixedColumnLen: 3 }
  // The edited list comes last. Although the request for 3 fails, 2 is still sent, and the second
  // save repeats both.
  expect(service.updateFieldsByCategory.mock.calls).toEqual(
    ['3', '2', '3', '2'].map((category) => [{ category, ...layout }]),
  )
})
