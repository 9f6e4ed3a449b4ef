// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { setWidgetHost } from '../host'
import { quietHost } from '../quietHost'
import VyrMainTab from './VyrMainTab.vue'

afterEach(() => {
  // Host and document are shared by the tests: strips are attached to the body and menu entries
  // are looked up in the whole document, so leftovers would reach the next test.
  setWidgetHost(quietHost)
  document.body.innerHTML = ''
})

/**
 * Four codes are numbers, 10100 to 10103; the last is a text, for which the tracking test expects
 * a `menu_id` of 0.
 */
const titles = ['首页', '沪深', '债券', '外汇', '公告'].map((name, index) => ({
  id: `tab${index}`,
  name,
  code: index < 4 ? 10100 + index : 'https',
}))

function show(members = {}) {
  const tabConfig = {
    names: titles,
    tabs: titles,
    showTabNumber: 3,
    showDeleteTab: true,
    ...members,
  }
  return mount(VyrMainTab, { props: { tabConfig, main: true }, attachTo: document.body })
}

test('titles that do not fit are chosen and closed from the list, by their index among all', async () => {
  const strip = show({ showSelectIcon: true })
  expect(strip.findAll('.tab').map((tab) => tab.text())).toEqual(['首页', '沪深', '债券'])
  await strip.find('.more').trigger('click')
  // Three of five titles stand in the strip, so the list holds those at 3 and 4. Its second close
  // button must report 4, not 1.
  await strip.findAll('li .close')[1]!.trigger('click')
  expect(strip.emitted('deleteTab')).toEqual([[{ index: 4, id: 'tab4' }]])
  await strip.findAll('li button')[0]!.trigger('click')
  expect(strip.emitted('switchTab')).toEqual([[{ item: titles[3], index: 3 }]])
  expect(strip.find('li').exists()).toBe(false)
})

test('only what the user selects is tracked, every selection is made known to the page', async () => {
  const trackMenu = vi.fn()
  const selectTab = vi.fn()
  setWidgetHost({ ...quietHost, trackMenu, selectTab })
  const strip = show({ isMainTab: true, showTabNumber: 5 })
  strip.vm.changeTab(1, 'tab1')
  expect(trackMenu).not.toHaveBeenCalled()
  await strip.findAll('.tab')[4]!.trigger('click')
  expect(trackMenu.mock.calls).toMatchObject([[{ menu_name: '公告', menu_id: 0 }]])
  // The first name comes from mounting, the second from `changeTab`, which was not tracked, and
  // the third from the click.
  expect(selectTab.mock.calls.map(([tab]) => tab.name)).toEqual(['首页', '沪深', '公告'])
})

// The strip is mounted with `main`, so its first tab is fixed and offers only to close the others.
test.each([
  [0, ['关闭其它']],
  [1, ['关闭', '关闭其它', '关闭所有']],
])('the context menu of tab %i', async (index, entries) => {
  const strip = show()
  await strip.findAll('.tab')[index]!.trigger('contextmenu')
  const menu = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')]
  expect(menu.map((entry) => entry.textContent!.trim())).toEqual(entries)
  menu.find((entry) => entry.textContent!.includes('关闭其它'))!.click()
  expect(strip.emitted('deleteOtherTabs')).toEqual([[{ index, id: `tab${index}` }]])
})
