import { computed, shallowReactive, shallowRef, triggerRef } from 'vue'
import type { Tab, Title } from './tab'

/** A list whose members can be watched one by one; what they hold stays as it is. */
const listOf = <T>(): T[] => shallowReactive([])

/**
 * The tabs of a window. Titles stand in the order of the strip, contents in an order that nobody sees: a page that
 * is moved in the document loads again. So a tab is always found by its id.
 */
export function createTabList({ isMainTab = true } = {}) {
  const tabConfig = shallowReactive({
    names: listOf<Title>(),
    tabs: listOf<Tab>(),
    /** How many titles stand in the strip; the others are in its overflow list. */
    showTabNumber: 1,
    showSelectIcon: false,
    showDeleteTab: true,
    isMainTab,
  })
  const selectedId = shallowRef<string>()

  const find = (id: string | undefined) => tabConfig.tabs.find((tab) => tab.id === id)
  const titleOf = (id: string | undefined) => tabConfig.names.find((title) => title.id === id)
  const positionOf = (id: string | undefined) =>
    tabConfig.names.findIndex((title) => title.id === id)

  /** A title from the overflow list takes the last place in sight. */
  function bringForward(id: string | undefined) {
    const { names, showTabNumber } = tabConfig
    const position = positionOf(id)
    if (position < showTabNumber) return
    const [title] = names.splice(position, 1)
    names.splice(Math.max(showTabNumber - 1, 0), 0, title!)
  }

  function select(id: string) {
    if (!find(id)) return
    bringForward(id)
    selectedId.value = id
    // Who watches it hears of each choice, also of the tab that is in front already.
    triggerRef(selectedId)
  }

  function add(tab: Tab, { isBehind = false } = {}) {
    tabConfig.tabs.push(shallowReactive(tab))
    const title = shallowReactive({ id: tab.id, name: tab.name, code: tab.code })
    // Behind the titles in sight; the strip then measures whether there is room for one more.
    tabConfig.names.splice(tabConfig.showTabNumber++, 0, title)
    if (!isBehind) select(tab.id)
  }

  /** A new name becomes the title, too. */
  function change(id: string, content: Partial<Tab>) {
    const [tab, title] = [find(id), titleOf(id)]
    if (!tab || !title) return
    Object.assign(tab, content)
    if (content.name) title.name = content.name
  }

  /** The left neighbour takes the place of a selected tab that goes. */
  function remove(id: string) {
    const { names, tabs } = tabConfig
    const position = positionOf(id)
    if (position < 0) return
    if (selectedId.value === id) {
      const neighbour = names[position - 1] ?? names[position + 1]
      if (neighbour) select(neighbour.id)
      else selectedId.value = undefined
    }
    names.splice(positionOf(id), 1)
    tabs.splice(
      tabs.findIndex((tab) => tab.id === id),
      1,
    )
  }

  function clear() {
    tabConfig.names.splice(0)
    tabConfig.tabs.splice(0)
    selectedId.value = undefined
  }

  return {
    tabConfig,
    selectedId,
    selected: computed(() => find(selectedId.value)),
    find,
    titleOf,
    positionOf,
    bringForward,
    select,
    add,
    change,
    remove,
    clear,
  }
}

export type TabList = ReturnType<typeof createTabList>
