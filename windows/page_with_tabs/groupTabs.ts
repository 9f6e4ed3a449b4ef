/*
 * Keeps the open tabs of a group and the one that is selected. Adding an address that is already
 * open just selects its tab, and closing the last tab calls onEmpty.
 */
import { ref } from 'vue'
import { isPageAddress } from '@/app_shell/embedded/pages'
import { NEW_TAB } from '../main/tabs/tab'

export interface GroupTab {
  name: string
  url: string
  isLoading: boolean
}

/** The pages of one group; an address is open only once. */
export function createGroupTabs(onEmpty: () => void) {
  const tabs = ref<GroupTab[]>([])
  const selected = ref<GroupTab>()

  function add({ url, title }: { url: string; title?: string | null }) {
    if (!isPageAddress(url)) return
    const find = () => tabs.value.find((tab) => tab.url === url)
    if (!find()) tabs.value.push({ name: title || NEW_TAB, url, isLoading: true })
    // Looks the tab up again after the push, so that selected holds the reactive object from the
    // list and not the plain one.
    selected.value = find()
  }

  function close(index: number) {
    tabs.value.splice(index, 1)
    // After the splice, index points to the right neighbour. Of a, b, c, closing b selects c, and
    // closing c selects b.
    selected.value = tabs.value[index] ?? tabs.value.at(-1)
    if (!selected.value) onEmpty()
  }

  return { tabs, selected, add, close }
}
