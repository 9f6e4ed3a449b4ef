const CONTROLS = 'a[href], button, input, select, textarea, iframe, [tabindex]'

const isStop = (control: HTMLElement) =>
  control.tabIndex >= 0 && !control.matches(':disabled') && control.checkVisibility()

/** Leads Tab round a dialog's controls: those of the page behind its mask must not be pressed unseen. */
export function keepTabInside(event: KeyboardEvent, dialog: HTMLElement) {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const stops = [...dialog.querySelectorAll<HTMLElement>(CONTROLS)].filter(isStop)
  if (event.shiftKey) stops.reverse()
  const isAtEnd = event.target === stops.at(-1) || (event.shiftKey && event.target === dialog)
  if (stops.length && !isAtEnd) return
  event.preventDefault()
  stops[0]?.focus()
}
