// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { nextTick, ref, shallowRef } from 'vue'
import { type Blocks, useTapeWindow } from './useTapeWindow'

/**
 * The window reads only how many rows there are, so each row can be its own index.
 */
const list = (length: number) => Array.from({ length }, (_, i) => i)

/**
 * Without blocks, 245 px hold 12 whole rows of at least 20 px, so a window on 100 rows starts at
 * row 88.
 */
function openWindow(length: number, height = 245, blocks?: Blocks) {
  const rows = shallowRef(list(length))
  // The returned number matters as much as the longer list: the window selects row added - 1, here
  // 9.
  const loadOlder = vi.fn(async () => {
    rows.value = list(rows.value.length + 10)
    return 10
  })
  const px = ref(height)
  // The key stays the same, so the watcher that drops the held place and the selection never fires
  // here.
  const tape = { key: () => 'any', rows, failure: ref(), loadOlder, quote: () => undefined }
  const shown = useTapeWindow(
    tape,
    () => px.value,
    () => blocks,
  )
  const press = async (...keys: string[]) => {
    // Keys are handled in turn without waiting, but a step above row 0 ends only after loadOlder
    // has resolved.
    for (const key of keys) shown.press(new KeyboardEvent('keydown', { key }))
    await vi.waitFor(() => undefined)
  }
  return { ...shown, rows, px, press, loadOlder }
}

test('whole rows fill the list, which follows its end', () => {
  const { first, count, rowHeight, rows, px } = openWindow(100, 240)
  expect([first.value, count.value, rowHeight.value]).toEqual([88, 12, 20])
  rows.value = list(103)
  expect(first.value).toBe(91)
  px.value = 216
  // 216 px hold 10 rows of 20 px, and the 16 px left over are shared out: 216 / 10 = 21.6.
  expect([first.value, count.value, rowHeight.value]).toEqual([93, 10, 21.6])
  px.value = 12
  expect(count.value).toBe(0)
})

test('who has gone back stays there, and follows again from the end on', async () => {
  const { first, selected, choose, press, rows } = openWindow(100)
  choose(95)
  await press('PageUp', 'PageUp')
  expect([first.value, selected.value]).toEqual([76, 76])
  rows.value = list(110)
  expect(first.value).toBe(76)
  await press('PageDown', 'PageDown', 'PageDown', 'PageDown', 'PageDown')
  rows.value = list(120)
  expect(first.value).toBe(108)
})

test('a selected row that the end leaves behind is taken along', () => {
  const { first, selected, choose, rows } = openWindow(100)
  choose(90)
  rows.value = list(101)
  expect(selected.value).toBe(90)
  rows.value = list(200)
  // The window now starts at 200 - 12 = 188, so the chosen row 90 is raised to 188.
  expect(selected.value).toBe(first.value)
})

test('blocks share the rows, and the selection keeps its place while they follow the end', async () => {
  const shown = openWindow(100, 260, { count: 2, rowHeight: 26 })
  const { first, count, rowHeight, selected, choose, press, rows, px } = shown
  expect([first.value, count.value, rowHeight.value]).toEqual([80, 20, 26])
  choose(90)
  rows.value = list(101)
  // The watcher that shifts the selection from 90 to 91 runs with the next flush; before it, 90
  // would still be read.
  await nextTick()
  expect([first.value, selected.value]).toEqual([81, 91])
  await press('PageUp', 'ArrowUp')
  rows.value = list(102)
  await nextTick()
  // Going back holds the window, so the new row shifts neither value.
  expect([first.value, selected.value]).toEqual([80, 80])
  px.value = 274
  // Blocks round to the nearest count: 274 / 26 is about 10.5, which gives 11 rows in each of two
  // blocks, 24.9 px high.
  expect([count.value, rowHeight.value.toFixed(1)]).toEqual([22, '24.9'])
})

test('above the first row, older ones are loaded and the last of them is selected', async () => {
  const { first, selected, choose, press, loadOlder } = openWindow(20)
  // Nothing is selected yet, so the key ends before it can load anything.
  await press('ArrowUp')
  expect(loadOlder).not.toHaveBeenCalled()
  choose(8)
  await press('PageUp', 'ArrowUp')
  await vi.waitFor(() => expect([first.value, selected.value]).toEqual([9, 9]))
  await press('PageUp')
  expect([first.value, selected.value]).toEqual([0, 0])
  await press('ArrowUp')
  await vi.waitFor(() => expect([first.value, selected.value]).toEqual([9, 9]))
})
