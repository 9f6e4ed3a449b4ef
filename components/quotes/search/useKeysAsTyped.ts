import { ref } from 'vue'
import { isCombination } from '@/app_shell/keys/typing'

/** Keys that lead into the text, or change it elsewhere than at its end. */
const EDITING = /^(Backspace|Delete|Insert|Home|End|ArrowLeft|ArrowRight)$/

/**
 * Keeps the input method out of a field that opened because somebody types: it has missed the first letter, and would make
 * words of the rest of "payh". An engine asks none about a read-only field, so its keys are written here. It has its say again
 * once the user clicks the field or edits the text, and in the emptied field, where a name may begin.
 */
export function useKeysAsTyped(write: (text: string) => void) {
  const isAsTyped = ref(false)

  function onKey(event: KeyboardEvent) {
    if (!isAsTyped.value) return
    const field = event.target as HTMLInputElement
    const from = field.selectionStart!
    const isCharacter = event.key.length === 1
    const isRemoval = event.key === 'Backspace' && from === field.selectionEnd && from > 1
    if ((isCharacter || isRemoval) && !isCombination(event)) {
      event.preventDefault()
      if (isRemoval) field.setRangeText('', from - 1, from, 'end')
      else field.setRangeText(event.key, from, field.selectionEnd!, 'end')
      write(field.value)
    } else if (isCharacter || EDITING.test(event.key)) isAsTyped.value = false
  }

  return { isAsTyped, onKey }
}
