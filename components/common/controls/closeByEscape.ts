import type { Ref } from 'vue'

/** A listener for Escape. An open list uses the key up, so that the dialog around it stays. */
export const closeByEscape = (isOpen: Ref<boolean>) => (event: Event) => {
  if (isOpen.value) event.stopPropagation()
  isOpen.value = false
}
