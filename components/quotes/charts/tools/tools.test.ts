/*
 * Checks the tab editor, the window of visible tabs and the buttons above a chart. The editor
 * tests use one letter per tab, so a whole list reads as a word and a move shows as a changed
 * spelling. The window tests do the same with one character per tab.
 */
import { expect, test } from 'vitest'
import { Period } from '../hub/periods'
import { samples } from '../samples'
import { TabEditor } from './tabEditor'
import { windowAround, resized, shownTabs, tabCountIn } from './tabWindow'
import { toolButtonsOf } from './toolButtons'

const items = (names: string) =>
  [...names].map((name) => ({ indexType: name, name, indexName: '' }))

/**
 * Six of the eight items are tabs, which leaves x and y on offer. The clicks add to each other, so
 * the indexes keep the order given.
 */
function editorWith(side: 'offered' | 'selected', indexes: readonly number[]) {
  const editor = new TabEditor(items('abcdefxy'))
  editor.reset(items('abcdef'))
  for (const index of indexes) editor.click(side, index, { adds: true })
  return editor
}
const tabsOf = ({ selected }: TabEditor) => selected.map(({ name }) => name).join('')

// In the first row b and d leave a, c, e, f and go in at 0, one above b. The second would go to -1
// and the last to 5, so both are held at the ends of the remaining tabs.
test.each([
  [[1, 3], -1, 'bdacef', [0, 1]],
  [[2, 0], -1, 'acbdef', [0, 1]],
  [[1, 3], 1, 'acebdf', [3, 4]],
  [[3, 5], 1, 'abcedf', [4, 5]],
] as const)('the tabs %j move by %i as one block', (indexes, step, tabs, highlighted) => {
  const editor = editorWith('selected', indexes)
  editor.shift(step)
  expect([tabsOf(editor), editor.indexes]).toEqual([tabs, highlighted])
})

// The range covers 2 to 4. The click with both keys and the move from the other side do nothing.
// After c, d and e leave, index 2 is f. The last click changes sides, so it starts anew instead of
// extending.
test('a range leaves the tabs, and the row behind it is highlighted', () => {
  const editor = editorWith('selected', [4])
  editor.click('selected', 2, { extend: true })
  editor.click('selected', 0, { extend: true, adds: true })
  editor.moveFrom('offered')
  editor.moveFrom('selected')
  expect([tabsOf(editor), editor.indexes]).toEqual(['abf', [2]])
  editor.click('offered', 3, { extend: true })
  expect(editor.indexes).toEqual([3])
})

// The first move empties the offered list, so nothing is highlighted and the second has no effect.
test('rows become tabs in the order of their highlighting', () => {
  const editor = editorWith('offered', [1, 0])
  editor.moveFrom('offered')
  editor.moveFrom('offered')
  expect([tabsOf(editor), editor.indexes]).toEqual(['abcdefyx', []])
})

test('the selected tab stays in the row', () => {
  const tabs = [...'0123456789a']
  // 216 less the fixed 120 leaves room for two places, one of which goes to the list of the
  // others. One pixel less leaves a single place and thus no tab.
  expect([215, 216, 600].map(tabCountIn)).toEqual([0, 1, 9])
  expect(shownTabs(tabs, windowAround(3, 8, 11)).join('')).toBe('0123')
  expect(shownTabs(tabs, windowAround(1, 4, 11)).join('')).toBe('1234')
  const wide = resized({ count: 0, start: 0, end: 0 }, 8, 6)
  expect(shownTabs(tabs, wide).join('')).toBe('01234567')
  // Shrinking from 8 to 3 would leave 0 to 2 in view, so the window is moved to end at tab 6.
  expect(shownTabs(tabs, resized(wide, 3, 6)).join('')).toBe('456')
  expect(shownTabs(tabs, resized(wide, 0, 6))).toEqual([])
})

test.each([
  ['share', Period.Day, '相似K线 叠加 统计 画线'],
  ['share', Period.Week, '叠加 统计 画线'],
  ['share', Period.Ticks, '复盘 画线'],
  ['index', Period.Minutes, '叠加 统计 画线'],
  ['fund', Period.Minutes, ''],
  ['fund', Period.Day, '叠加 统计 画线'],
] as const)('the buttons of a %s in period %i', (name, period, expected) => {
  const buttons = toolButtonsOf(samples[name], period)
  // The F9 button depends on `showF9`, which is not the subject here.
  expect(buttons.filter((button) => button !== 'F9深度资料').join(' ')).toBe(expected)
})
