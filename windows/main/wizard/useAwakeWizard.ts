import { watch } from 'vue'
import { DEEP_MATERIAL } from '@/app_shell/functions/functionCodes'
import { nextSecurity } from '@/app_shell/jumps/nextSecurity'
import { answerTo } from '@/app_shell/keys/commands'
import { isCombination, isTextField, isTyped } from '@/app_shell/keys/typing'
import { debounce } from '@/app_shell/utils/timing'
import { parseRecord } from '@/contract/parseRecord'
import { useCommonStore } from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { closeTopModal } from '@/components/common/modal/escapeFromPage'
import { useListener } from '@/components/common/useListener'
import type { KeyboardWizardEvent } from '@/contract/topics'
import { ownWindow } from '../../auxiliary/ownWindow'
import { closeDialog, openDialog } from '../dialogs/openDialog'
import { type KeyPress, runHotkey } from '../services/hotkeys'
import { useTopics } from '../topics/useTopics'

/**
 * Keys on their way from an article's window would come after those that are typed here already: that window keeps the
 * keyboard until its user pauses.
 */
const takeKeyboardSoon = debounce(ownWindow.raise, 300)

/** What follows a code may come from where that was typed, before this window has the keyboard back. */
function followsCode(press: KeyPress) {
  if (!nextSecurity.isMeant() || isTyped(press) || /^(Enter|Escape)$/.test(press.key)) return false
  const target = document.activeElement ?? document.body
  target.dispatchEvent(new KeyboardEvent('keydown', { ...press, bubbles: true, cancelable: true }))
  return true
}

export function openKeyboard() {
  useKeyboardStore().addKeyBoardEvent(null)
  void openDialog('keyboardWizard', {})
}

/** Opens the keyboard wizard when the user begins to type, in the window or in a page that it embeds. */
export function useAwakeWizard() {
  const keyboard = useKeyboardStore()
  const common = useCommonStore()
  /** When keys were pressed in the wizard's field, which has them at once. A busy computer lets dozens overtake one. */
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
      if (press.key === 'Escape') {
        keyboard.addFirstKey(press.key)
        if (!closeDialog('keyboardWizard')) closeTopModal()
      } else if (isTyped(press)) {
        const { key, time = Infinity } = press
        keyboard.addFirstKey(key, typedThere.filter((later) => later > time).length)
        show()
      } else if (press.key === 'Enter' && common.loadingStatus !== 3) keyboard.enterFirstKey()
    },
    { flush: 'sync' },
  )

  function hear(event: KeyboardEvent) {
    const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key, target } = event
    if (key !== 'Escape' && isTextField(target)) {
      const time = performance.timeOrigin + event.timeStamp
      if (isTyped(event)) typedThere = [...typedThere.slice(-99), time]
      return
    }
    // The wizard's field has the focus by the time that the engine types the key, and would get it twice.
    if (isTyped(event)) event.preventDefault()
    const eventKeyboard = { keyCode, altKey, metaKey, ctrlKey, shiftKey, key }
    keyboard.addKeyBoardEvent({ eventKeyboard })
  }
  // The page's topic for keys delivers them later, when the next one may be in the field already.
  useListener(document, 'keydown', hear)

  useTopics({
    'wizard/keybord'(text) {
      const { eventKeyboard } = parseRecord<KeyboardWizardEvent>(text)
      if (!eventKeyboard || followsCode(eventKeyboard)) return
      // Any other page may have its own use for this key.
      if (answerTo(eventKeyboard, { quotes: true }) && common.selectedTabId !== DEEP_MATERIAL)
        return
      const isEntered = eventKeyboard.key === 'Enter' && !!keyboard.firstKey
      const isHotkey = runHotkey(eventKeyboard)
      // What was typed there is entered there too, if the wizard is slower to take the keyboard.
      if (eventKeyboard.key === 'Enter') keyboard.enterFirstKey()
      // A blank ends a name that was typed there; in this window the field has it from the engine.
      else if (eventKeyboard.key === ' ' && !isCombination(eventKeyboard)) keyboard.endWord()
      else if (!isHotkey) keyboard.addKeyBoardEvent({ eventKeyboard })
      // What is pressed next is for what this opens, and an embedded page would keep it.
      if (isHotkey && document.activeElement instanceof HTMLIFrameElement)
        document.activeElement.blur()
      // Pressed in an article's window, which would hide what the key has opened, and get the keys that follow.
      if (document.hasFocus()) return
      if (isHotkey || isEntered) void ownWindow.raise()
      else if (isTyped(eventKeyboard)) {
        void ownWindow.moveTop()
        takeKeyboardSoon()
      }
    },
  })
}
