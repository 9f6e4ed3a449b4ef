import { onMounted, watch } from 'vue'
import { debounce } from '@/app_shell/utils/timing'
import { useElementSize } from '@/components/common/useElementSize'
import { useTopics } from '../topics/useTopics'
import { countFitting } from './countFitting'
import type { TabList } from './tabList'

/** A window that is being resized measures its titles once, when it rests. */
const RESTING_TIME = 1_000

/** Keeps as many titles in the strip as fit, the selected one always among them. */
export function useFittingTitles(
  { tabConfig, selectedId, bringForward }: TabList,
  root: () => Element | null,
) {
  function updateWidth() {
    const element = root()
    const titles = element?.querySelectorAll<HTMLElement>('.hidden-tabs > *') ?? []
    const room = element?.querySelector('.tabbar-show-tab')?.clientWidth
    if (!room || titles.length !== tabConfig.names.length) return
    const widths = Array.from(titles, (title) => title.offsetWidth)
    tabConfig.showTabNumber = countFitting(widths, room)
    tabConfig.showSelectIcon = widths.length > tabConfig.showTabNumber
    bringForward(selectedId.value)
  }

  watch(() => tabConfig.names.map(({ name }) => name), updateWidth, { flush: 'post' })

  const listenWindow = debounce(updateWidth, RESTING_TIME)
  useElementSize(root, listenWindow)
  useTopics({ 'vyr/main/tab/fontsize/change': listenWindow })
  onMounted(updateWidth)
}
