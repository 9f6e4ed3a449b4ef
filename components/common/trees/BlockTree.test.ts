// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pause } from '@/app_shell/utils/timing'
import { setWidgetHost } from '../host'
import { quietHost } from '../quietHost'
import BlockTree from './BlockTree.vue'

/** Every sector has one below it. */
const sectorChildren = vi.fn(async (parentsectornum: number | string) => [
  { sectornum: +parentsectornum + 1, parentsectornum, prod_name: `第${+parentsectornum + 1}级` },
])
// Stays set until a test sets another host, which then also holds for the tests after it. The last
// test thus runs on the host of the one before it.
setWidgetHost({ ...quietHost, sectorChildren })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a tree that fails says so, and comes by itself when the server is back', async () => {
  // Only the first request fails; later ones get the usual answer.
  sectorChildren.mockRejectedValueOnce(new Error('lost'))
  const tree = mount(BlockTree)
  // Advancing by 0 lets settled promises take effect while the clock stands still, so the message
  // is seen before the second has passed.
  await vi.advanceTimersByTimeAsync(0)
  expect(tree.text()).toContain('板块未能加载')
  await vi.advanceTimersByTimeAsync(1_000)
  expect(tree.text()).toBe('第1级')
})

test('the level that a key unfolds shows which of its sectors go on', async () => {
  const tree = mount(BlockTree)
  await vi.advanceTimersByTimeAsync(0)
  await tree.get('[title="第1级"]').trigger('keydown', { key: 'ArrowRight' })
  await vi.advanceTimersByTimeAsync(0)
  // The value is `false` and not a missing attribute: the children of this sector must have been
  // loaded ahead to know that it goes on.
  expect(tree.get('[title="第2级"]').attributes('aria-expanded')).toBe('false')
})

test('a found sector opens although its place in the tree cannot be had', async () => {
  // A parent of 0 makes the search ask `sectorInfo` for the sector's place. That request fails
  // here, so the result itself must be handed on.
  const sector = { sectornum: 7, parentsectornum: 0, prod_name: '银行' }
  const findSectors = vi.fn(async () => [sector])
  const sectorInfo = () => Promise.reject(new Error('lost'))
  setWidgetHost({ ...quietHost, sectorChildren, findSectors, sectorInfo })
  const tree = mount(BlockTree)

  findSectors.mockRejectedValueOnce(new Error('lost'))
  await tree.get('input').setValue('银')
  await vi.advanceTimersByTimeAsync(0)
  expect(tree.get('.results').text()).toBe('搜索失败，请稍后重试')

  await tree.get('input').setValue('银行')
  await vi.advanceTimersByTimeAsync(0)
  await tree.get('.results li').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  expect(tree.emitted('changeSelected')).toMatchObject([[{ id: 7, name: '银行' }]])
})

test('Enter gives up a text that finds nothing, once its user has been told', async () => {
  const findSectors = () => pause(100).then(() => [])
  setWidgetHost({ ...quietHost, sectorChildren, findSectors })
  const tree = mount(BlockTree)
  const input = tree.get('input')
  await input.setValue('银')
  // The answer takes 100 ms, so this Enter comes too early and only marks the answer as awaited.
  // As nothing is found, the text stays and the notice shows; the second Enter then clears it.
  await input.trigger('keydown', { key: 'Enter' })
  await vi.advanceTimersByTimeAsync(100)
  expect(tree.get('.results').text()).toBe('未找到匹配项')
  await input.trigger('keydown', { key: 'Enter' })
  expect(input.element.value).toBe('')
})

test('Enter before the answer opens the first sector that is found, and none for another text', async () => {
  const findSectors = async (name: string) => {
    await pause(100)
    // The id is the length of the text, 1 or 2, and so tells which search was taken. A parent
    // other than 0 spares the request for `sectorInfo`.
    return [{ sectornum: name.length, parentsectornum: 1, prod_name: name }]
  }
  setWidgetHost({ ...quietHost, sectorChildren, findSectors })
  const tree = mount(BlockTree)
  const input = tree.get('input')
  for (const text of ['银', '银行']) {
    await input.setValue(text)
    await input.trigger('keydown', { key: 'Enter' })
  }
  // Both answers fall due at this moment. The first belongs to a text that has since been replaced
  // and is dropped, although Enter was pressed for it.
  await vi.advanceTimersByTimeAsync(100)
  expect(tree.emitted('changeSelected')).toMatchObject([[{ id: 2, name: '银行' }]])
  expect(input.element.value).toBe('')
})

test('a sector that is left out is missing on the level that is loaded, not below it', async () => {
  const sectors = [1, 2].map((sectornum) => ({
    sectornum,
    parentsectornum: 0,
    prod_name: `板块${sectornum}`,
  }))
  // Each sector asked about answers with 1 and 2. The top level is asked for itself and loses 2,
  // while the children of 1, loaded ahead, keep it, hence 1 alone and then 1, 1, 2.
  setWidgetHost({ ...quietHost, sectorChildren: async () => sectors })
  const tree = mount(BlockTree, { props: { filterIds: [2] } })
  await vi.advanceTimersByTimeAsync(0)
  expect(tree.text()).toBe('板块1')
  await tree.get('.arrow').trigger('click')
  expect(tree.text()).toBe('板块1板块1板块2')
})

test('a search ends with Escape, which then is for the dialog around, and with a press elsewhere', async () => {
  const onKeydown = vi.fn()
  // The listener on the tree's root stands for the dialog around it. The first Escape is stopped
  // because there is a text to clear; the second finds none and gets through.
  const tree = mount(BlockTree, { attachTo: document.body, attrs: { onKeydown } })
  const input = tree.get('input')

  await input.setValue('银')
  await input.trigger('keydown', { key: 'Escape' })
  expect(tree.find('.results').exists()).toBe(false)
  expect(onKeydown).not.toHaveBeenCalled()
  await input.trigger('keydown', { key: 'Escape' })
  expect(onKeydown).toHaveBeenCalledOnce()

  await input.setValue('银')
  await tree.get('.tree').trigger('pointerdown')
  expect(tree.find('.results').exists()).toBe(false)
  tree.unmount()
})
