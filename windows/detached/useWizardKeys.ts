import { isForButton, isTextField, isTyped } from '@/app_shell/keys/typing'
import { zuf } from '@/app_shell/zuf'
import { useListener } from '@/components/common/useListener'
import { toJsonText } from '@/contract/kinds'

/**
 * An article hands its keys to the keyboard wizard, and its reader does not see who has them: until it has loaded, or
 * after a press beside it, that is the window's own page.
 */
export function useWizardKeys() {
  // Further out the page has kept all function keys from the engine, and they all look handled.
  useListener(document.documentElement, 'keydown', (event) => {
    const target = event.target as HTMLElement
    const isUsedHere = isTextField(target) || isForButton(event) || event.defaultPrevented
    if (isUsedHere || target.closest('[role=menu], [role=dialog]')) return
    // Enter would press what was clicked before.
    if (isTyped(event) || event.key === 'Enter') event.preventDefault()
    const { keyCode, altKey, metaKey, ctrlKey, shiftKey, key } = event
    const time = performance.timeOrigin + event.timeStamp
    const eventKeyboard = { keyCode, altKey, metaKey, ctrlKey, shiftKey, key, time }
    void zuf.api.platform.publish('wizard/keybord', toJsonText({ eventKeyboard }))
  })
}
