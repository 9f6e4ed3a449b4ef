import { ref } from 'vue'

/** The title of the menu row whose drawer is open; -1 when none is. */
export const activeIndex = ref(-1)

/** A guided tour points at what is open, so it stays open. */
export const isTourRunning = ref(false)

export function closeLeftMenu() {
  if (!isTourRunning.value) activeIndex.value = -1
}
