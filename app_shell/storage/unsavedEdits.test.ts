/*
 * Checks how `saveEdit` merges one edited entry into a saved list, with a plain map in place of
 * the page storage. Each test puts a record or a default list in place, saves an edit, and
 * compares the whole record that results.
 */
import { expect, it, vi } from 'vitest'

const stored = new Map<string, unknown>()
vi.mock('./pageStorage', () => ({
  storage: Object.assign(stored, { keep: stored.set }),
}))
const { defaultLists, editedLists, saveEdit } = await import('./unsavedEdits')

const tab = (name: string, searchData: string) => ({ name, searchData })
const [all, short] = [tab('全部', 'a'), tab('短债', 'b')]

it.each([
  ['replaces the filter of its name', tab('短债', 'new'), [all, tab('短债', 'new')], 1],
  ['only selects the first tab', tab('全部', 'new'), [all, short], 0],
  ['appends another name', tab('长债', 'new'), [all, short, tab('长债', 'new')], 2],
])('the edit of a bond board %s', (_, edit, tabData, tabIndex) => {
  // No entry has index 9, so the expected index can only come from the edit.
  stored.set('exchangeBond', { tabData: [all, short], tabIndex: 9 })
  saveEdit(editedLists[10210]!, edit)
  expect(stored.get('exchangeBond')).toEqual({ tabData, tabIndex })
})

it('starts from the list that the view has handed in, and leaves that as it is', () => {
  // Frozen, so that adding to the handed-in list itself would throw.
  defaultLists.set('cfesBond', Object.freeze([all]))
  saveEdit(editedLists[10211]!, short)
  expect(stored.get('cfesBond')).toEqual({ tabData: [all, short], tabIndex: 1 })
})

it('overwrites the first arbitrage template like any other', () => {
  stored.set('analysisDataController', { tlfx: [{ name: '甲', id: 7, config: 1 }] })
  saveEdit(editedLists[10403]!, { name: '甲', config: 2 })
  // Only `config` is replaced and `id` stays. Without `hasTabs`, index 0 is overwritten too and no
  // `tabIndex` is written.
  expect(stored.get('analysisDataController')).toEqual({ tlfx: [{ name: '甲', id: 7, config: 2 }] })
})
