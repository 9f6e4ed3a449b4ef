import { watch } from 'vue'
import { isTextField } from '@/app_shell/keys/typing'
import { useListener } from '@/components/common/useListener'

function dropStrayCaret() {
  const focused = document.activeElement
  const isTyping = isTextField(focused) && focused!.checkVisibility()
  const selection = getSelection()
  if (!isTyping && selection?.isCollapsed) selection.removeAllRanges()
}

/**
 * A field that is closed or hidden leaves its caret behind. The engine then looks for a place to show it in every
 * frame, through all hidden tabs, which can cost as much as a live board does.
 */
export function useStrayCaret(selectedTab: () => unknown) {
  watch(selectedTab, dropStrayCaret, { flush: 'post' })
  useListener(document, 'focusin', dropStrayCaret)
}
