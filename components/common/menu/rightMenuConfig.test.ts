/*
 * Runs the rules of a context menu on plain objects, with no component mounted: which entries a
 * click leaves checked, and which groups remain to be shown. Checking changes the entries in
 * place, so each case builds a parent of its own.
 */
import { expect, test } from 'vitest'
import { checkChild, shownGroups, type RightMenuItem } from './rightMenuConfig'

function period(isRadio?: boolean): RightMenuItem {
  const entry = (id: string, checked: boolean, extraField?: boolean) => ({
    id,
    title: id,
    checked,
    extraField,
  })
  const children = [entry('9-1', true), entry('9-2', false), entry('9-3', true, true)]
  return { id: '9', title: '周期', isRadio, children }
}

// The third value is the index of the clicked child. With 1 and no isRadio, 9-1 loses its check,
// 9-2 gets it, and 9-3 keeps its own.
test.each([
  ['a radio entry excludes its siblings, not the extra field', undefined, 1, [false, true, true]],
  ['the extra field changes alone', undefined, 2, [true, false, false]],
  ['independent entries change alone', false, 1, [true, true, true]],
])('%s', (_, isRadio, clicked, checked) => {
  const parent = period(isRadio)
  checkChild(parent, parent.children![clicked]!)
  expect(parent.children!.map((child) => child.checked)).toEqual(checked)
})

test('a menu shows only groups with visible entries, and none without a name', () => {
  const hidden = { id: 1, title: '导出', show: false }
  const shown = { id: 2, title: '刷新' }
  const menus = [[hidden], [hidden, shown]]
  expect(shownGroups({ name: 'board', menus })).toEqual([[shown]])
  expect(shownGroups({ name: '', menus })).toEqual([])
  expect(shownGroups({})).toEqual([])
})
