/*
 * Opens the drawer at 0, brings a tab forward and reads activeIndex once the watcher has run; a
 * tab added behind leaves the drawer open.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { tabList } from '../../tabs/mainTabs'
import { activeIndex } from './openMenu'

it('closes for whatever comes to the front, also in the tab that is there already', async () => {
  const open = async (id: string, isBehind = false) => {
    activeIndex.value = 0
    if (tabList.find(id)) tabList.select(id)
    else tabList.add({ id, name: id, code: id, menu_open_time: '' }, { isBehind })
    // The watcher runs only in Vue's next flush.
    await nextTick()
    return activeIndex.value
  }
  expect([await open('quotes'), await open('quotes'), await open('board', true)]).toEqual([
    -1, -1, 0,
  ])
})
