// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import CustomTable from './CustomTable.vue'

/**
 * Twelve rows are more than the window of four holds, so paging has somewhere to go. Each text
 * names its column and row, as in b3, and the tag in a title must come out as plain text.
 */
const customTable = {
  header: [{}, { name: '<img src=x>买' }, { name: '卖' }],
  body: Array.from({ length: 12 }, (_, row) =>
    [...'abc'].map((column) => ({ content: `${column}${row}` })),
  ),
  bodyHeight: 100,
}

async function show(props: object = {}) {
  const table = mount(CustomTable, { props: { customTable, ...props } })
  await nextTick()
  const texts = (selector: string) => table.findAll(selector).map((each) => each.text())
  return {
    table,
    marked: () => texts('.active'),
    titles: () => texts('.grid-cell:first-child').join(),
    // Finds a cell by its exact text among those drawn now, so a row out of sight cannot be
    // clicked.
    click: (text: string) =>
      table.findAll('.grid-cell')[texts('.grid-cell').indexOf(text)]!.trigger('click'),
    press: (key: string) => table.find('.body').trigger('keydown', { key }),
  }
}

it('pages from the edge of its window, and asks for more at the end', async () => {
  const { table, marked, titles, click, press } = await show({ isSelectedRow: false })
  expect(table.find('img').exists()).toBe(false)
  await click('b1')
  await press('PageDown')
  expect([titles(), marked()]).toEqual(['a0,a1,a2,a3', ['b3']])
  // The first PageDown only went from row 1 to the window's last row, 3. These two go on to 7 and
  // 11 and move the window to 4 and 8; ArrowDown has no row left and asks for more.
  for (const key of ['PageDown', 'PageDown', 'ArrowDown']) await press(key)
  expect([titles(), marked()]).toEqual(['a8,a9,a10,a11', ['b11']])
  expect(table.emitted('changeIndex')).toEqual([[4], [8]])
  expect(table.emitted('recaptureData')).toEqual([[{ type: 'arrow', direction: 'down' }]])
})

it.each([{}, { isSelectedRow: false, isSelectedBg: false }])(
  'reports but marks nothing with %o; a title is selected without a click',
  async (props) => {
    const { table, marked, click } = await show(props)
    await click('a2')
    await click('c1')
    expect(table.emitted('select')).toHaveLength(2)
    expect(table.emitted('click')).toEqual([[{ rowIndex: 1, colIndex: 2 }]])
    expect(marked()).toEqual([])
  },
)

it("marks the owner's cell in place of the selection, until the user chooses", async () => {
  const { table, marked, click } = await show({ isSelectedRow: false, firstIndex: 4 })
  await click('b4')
  // The owner's row counts from the top of the window: 4 + 2 gives row 6.
  await table.setProps({ defaultSelect: { rowIndex: 2, colIndex: 2 } })
  expect(marked()).toEqual(['c6'])
  await click('b5')
  expect(marked()).toEqual(['b5'])
})
