// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import QuoteTable from './QuoteTable.vue'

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
