import { onScopeDispose, watch } from 'vue'
import { DEEP_MATERIAL } from '@/app_shell/functions/functionCodes'
import { answerTo } from '@/app_shell/keys/commands'
import { parseRecord } from '@/app_shell/storage/parseRecord'
import { useCommonStore } from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { bindDocumentEvent, removeDocumentEvent } from '@/app_shell/utils/domUtils'
import { TEXT_FIELDS } from '@/components/common/controls/keepBarKeys'
import { closeTopModal } from '@/components/common/modal/escapeFromPage'
import type { KeyboardWizardEvent } from '@/contract/topics'
import { ownWindow } from '../../auxiliary/ownWindow'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { isCombination, type KeyPress, runHotkey } from '../services/hotkeys'
import { useTopics } from '../topics/useTopics'

const ESCAPE = 27

/** Digits, letters, the numeric keypad and two runs of punctuation. */
const typingCodes = [
  [48, 57],
  [65, 90],
  [96, 111],
  [186, 192],
  [219, 222],
] as const

/** A key without a character of its own has a name, such as "Unidentified" or "Dead". */
const isTyping = (press: KeyPress) =>
  !isCombination(press) &&
  press.key?.length === 1 &&
  typingCodes.some(([from, to]) => press.keyCode >= from && press.keyCode <= to)

export function openKeyboard() {
  useKeyboardStore().addKeyBoardEvent(null)
  void openDialog('keyboardWizard', {})
}

/** Opens the keyboard wizard when the user begins to type, in the window or in a page that it embeds. */
export function useAwakeWizard() {
  const keyboard = useKeyboardStore()
  const common = useCommonStore()
  /** When keys were pressed in the wizard's field, which has them at once. */
  let typedThere: number[] = []
  /** What is typed while the window still loads waits for it: the rest alone would find another security. */
  const show = () => void (common.loadingStatus === 3 && openDialog('keyboardWizard', {}))
  watch(
    () => common.loadingStatus,
    () => keyboard.firstKey && show(),
  )

  watch(
    () => keyboard.keyBoardEvent?.eventKeyboard,
    (press) => {
      if (!press || isCombination(press)) return
      if (press.keyCode === ESCAPE) {
        keyboard.addFirstKey(press.key)
        if (!closeDialog('keyboardWizard')) closeTopModal()
      } else if (isTyping(press)) {
        const { key, time = Infinity } = press
        keyboard.addFirstKey(key, typedThere.filter((later) => later > time).length)
        show()
      } else if (press.key === 'Enter' && common.loadingStatus !== 3) keyboard.enterFirstKey()
    },
    { flush: 'sync' },
  )

  function hear(event: KeyboardEvent) {
    const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key, target } = event
    if (keyCode !== ESCAPE && target instanceof Element && target.closest(TEXT_FIELDS)) {
      const time = performance.timeOrigin + event.timeStamp
      if (isTyping(event)) typedThere = [...typedThere.slice(-9), time]
      return
    }
    // The wizard's field has the focus by the time that the engine types the key, and would get it twice.
    if (isTyping(event)) event.preventDefault()
    const eventKeyboard = { keyCode, altKey, metaKey, ctrlKey, shiftKey, key }
    keyboard.addKeyBoardEvent({ eventKeyboard })
  }
  // The page's topic for keys delivers them later, when the next one may be in the field already.
  bindDocumentEvent('keydown', hear)
  onScopeDispose(() => removeDocumentEvent('keydown', hear))

  useTopics({
    'wizard/keybord'(text) {
      const { eventKeyboard } = parseRecord<KeyboardWizardEvent>(text)
      if (!eventKeyboard) return
      // Any other page may have its own use for this key.
      if (answerTo(eventKeyboard, { quotes: true }) && common.selectedTabId !== DEEP_MATERIAL)
        return
      const isHotkey = runHotkey(eventKeyboard)
      // What was typed there is entered there too, if the wizard is slower to take the keyboard.
      if (eventKeyboard.key === 'Enter') keyboard.enterFirstKey()
      else if (!isHotkey) keyboard.addKeyBoardEvent({ eventKeyboard })
      // Pressed in an article's window, which would hide what the key has opened, and get the keys that follow.
      if (!document.hasFocus() && (isHotkey || isTyping(eventKeyboard))) void ownWindow.raise()
    },
  })
}
