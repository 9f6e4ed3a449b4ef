import { nextSecurity } from '@/app_shell/jumps/choices'
import { settleChoice } from '@/app_shell/store/common'

/** Where nothing is found, the press meant nothing that is here. */
async function holdClick(event: MouseEvent) {
  if (!nextSecurity.areComing()) return
  event.preventDefault()
  event.stopPropagation()
  const target = event.target as Element
  if (await nextSecurity.arrived()) target.dispatchEvent(new MouseEvent('click', event))
}

/** Attributes of what acts on the page's security: a press there means the one chosen last, though it may still come. */
export const presses = { onPointerdownCapture: settleChoice, onClickCapture: holdClick }
