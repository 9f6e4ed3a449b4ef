import { computed } from 'vue'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import type { MenuNode } from '@/contract/account'

/** Keys by the code of the function that they open. */
const keys = computed(
  () =>
    new Map(
      Object.entries(useKeyboardStore().shortcutsData).map(([key, { menuId }]) => [menuId, key]),
    ),
)

/** What the user types into the keyboard wizard to open the same function. */
export const shortcutOf = (entry: MenuNode) => keys.value.get(entry.function?.functionCode)
