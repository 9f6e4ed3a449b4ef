// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import QuoteTable from './QuoteTable.vue'

// Of [5, 2] the first entry is reported as the selected row, while the multiple selection comes
// sorted. The -1 adds to neither list.
test('a table reports the selection that it starts with, and every other one but an empty one', async () => {
  const table = mount(QuoteTable, { props: { selectedIndex: 3 } })
  await table.setProps({ selectedIndex: [5, 2] })
  await table.setProps({ selectedIndex: -1 })
  expect(table.emitted('select')).toEqual([
    [{ rowIndex: 3, colIndex: 0 }],
    [{ rowIndex: 5, colIndex: 0 }],
  ])
  expect(table.emitted('multiSelect')).toEqual([[[3]], [[2, 5]]])
})

test('a gesture is for the row that it began on, although ranks change before it ends', async () => {
  const ranked = (names: string) => ({
    quoteTable: {
      header: [{ id: 'name', name: '名称' }],
      body: [...names].map((content) => [{ content }]),
      bodyHeight: 78,
      // Each call builds a new object, so rows can only be recognised by their key, here their
      // JSON text.
      rowAt: (index: number) => ({ name: names[index]! }),
      keyOf: JSON.stringify,
    },
  })
  const rightMenus = vi.fn()
  const table = mount(QuoteTable, { props: { ...ranked('abc'), rightMenus } })
  await nextTick()
  const top = () => table.find('.grid-row .grid-cell')
  // The detail of a mouse event counts the presses: 1 begins a gesture, 2 is the second press of a
  // double click.
  const press = (detail: number) => top().trigger('mousedown', { detail })
  const heard = (event: string) => table.emitted(event)?.flat()

  await press(1)
  await table.setProps(ranked('bac'))
  await top().trigger('click')
  // After the reorder to b, a, c the pointer is above b, yet the click belongs to a, which now
  // stands at index 1.
  const [a, b] = ['a', 'b'].map((name) => ({ rowIndex: 1, colIndex: 0, row: { name } }))
  expect([heard('click'), heard('select')]).toEqual([[a], [{ rowIndex: 1, colIndex: 0 }]])

  // The row under the gesture has even left the list.
  await table.setProps(ranked('bcd'))
  // This press falls on b but continues the gesture begun on a. As a is no longer in the list, its
  // row is still reported, with the index under the pointer, 0.
  await press(2)
  await top().trigger('dblclick')
  expect(heard('dblclick')).toEqual([{ ...a, rowIndex: 0 }])

  // The press lands on b at the top; after the reorder to c, b, d the menu opens above c but is
  // for b at index 1.
  await press(1)
  await table.setProps(ranked('cbd'))
  await top().trigger('contextmenu')
  expect(rightMenus).toHaveBeenCalledExactlyOnceWith(b)

  // The first press fell on the header.
  await table.find('.body').trigger('mouseleave')
  // Leaving the body ended the earlier gesture on b, so a second press without a first one counts
  // for the row under it, c.
  await press(2)
  await top().trigger('dblclick')
  expect(heard('dblclick')).toHaveLength(2)
  expect(heard('dblclick')![1]).toMatchObject({ row: { name: 'c' } })
})

test('Enter opens the selected row as a double click does', async () => {
  const quoteTable = { header: [], rowAt: (index: number) => ({ name: `${index}` }) }
  const heard = vi.fn()
  // The event is built by hand and sent straight to the body, so that it can carry init values
  // such as repeat.
  const press = (props: object, init: KeyboardEventInit) =>
    mount(QuoteTable, { props: { quoteTable, selectedIndex: 3, ...props } })
      .find('.body')
      .element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...init }))
  press({ onDblclick: heard }, {})
  expect(heard.mock.calls).toEqual([[{ rowIndex: 3, colIndex: 0, row: { name: '3' } }]])
  // None of these three may open a row: a key held down, an empty selection, and a selection that
  // is hidden.
  press({ onDblclick: heard }, { repeat: true })
  press({ onDblclick: heard, selectedIndex: -1 }, {})
  press({ onDblclick: heard, hidesSelection: true }, {})
  expect(heard).toHaveBeenCalledOnce()
  const markedCell = { rowIndex: 2, colIndex: 4 }
  // With the selection hidden, a marked cell takes its place and supplies both row 2 and column 4.
  press({ onDblclick: heard, hidesSelection: true, markedCell }, {})
  expect(heard).toHaveBeenLastCalledWith({ rowIndex: 2, colIndex: 4, row: { name: '2' } })
})

test('who sorts by a click goes on with the keys of the rows', async () => {
  const quoteTable = { header: [{ id: 'name', name: '名称', canSort: true }] }
  // Only an element that is in the document can take the focus, hence the attachment, which the
  // unmount at the end undoes.
  const table = mount(QuoteTable, { props: { quoteTable }, attachTo: document.body })
  await table.find('[role=columnheader]').trigger('click')
  expect(document.activeElement).toBe(table.find('.body').element)
  table.unmount()
})

test('where nothing is selected keys do nothing, and whoever has the keyboard around the table begins in sight', async () => {
  const body = Array.from({ length: 9 }, () => [{ content: '' }])
  const quoteTable = { header: [{ id: 'name', name: '名称' }], body, bodyHeight: 78 }
  const begin = async (props: object) => {
    const table = mount(QuoteTable, { props: { quoteTable, firstIndex: 4, ...props } })
    await nextTick()
    // Runs in each of the three cases: an arrow key alone must not create a selection, only the
    // begin event may.
    await table.find('.body').trigger('keydown', { key: 'ArrowDown' })
    expect(table.emitted('select')).toBeUndefined()
    await table.find('.body').trigger('begin')
    return table.emitted<[{ rowIndex: number }]>('select')?.map(([{ rowIndex }]) => rowIndex)
  }
  // With the window starting at row 4, the beginning is that row by default and row 6 without
  // isSelectedFirstIndex. A fixed selection does not begin at all, so no event is found.
  expect(await begin({})).toEqual([4])
  expect(await begin({ isSelectedFirstIndex: false })).toEqual([6])
  expect(await begin({ selectedConfig: { isFixed: true } })).toBeUndefined()
})
