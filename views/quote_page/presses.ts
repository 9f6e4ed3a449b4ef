import { nextSecurity } from '@/app_shell/jumps/nextSecurity'

async function holdClick(event: MouseEvent) {
  if (!nextSecurity.isMeant()) return
  event.preventDefault()
  event.stopPropagation()
  const target = event.target as Element
  if (await nextSecurity.arrived()) target.dispatchEvent(new MouseEvent('click', event))
}

/** Attributes of what acts on the page's security: a press there is for the one chosen before it, or for nothing. */
export const presses = { onPointerdownCapture: nextSecurity.arrived, onClickCapture: holdClick }
