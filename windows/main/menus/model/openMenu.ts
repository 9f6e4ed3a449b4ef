import { ref, watch } from 'vue'
import { tabList } from '../../tabs/mainTabs'

/** The title of the menu row whose drawer is open; -1 when none is. */
export const activeIndex = ref(-1)

/** A guided tour points at what is open, so it stays open. */
export const isTourRunning = ref(false)

export function closeLeftMenu() {
  if (!isTourRunning.value) activeIndex.value = -1
}

// Whatever opened or chose a tab, the user wants to see it.
watch(tabList.selectedId, closeLeftMenu)

export const showTopHoverMenu = ref(false)

/** Opens the menu of recommended functions, or closes it. @public */
export const showHoverMenu = () => void (showTopHoverMenu.value = !showTopHoverMenu.value)
export const closeTopMenu = () => void (showTopHoverMenu.value = false)
