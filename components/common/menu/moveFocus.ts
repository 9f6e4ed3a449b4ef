const steps: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 }

/** Moves the focus among the lines of a menu or list by the arrow keys. */
export function moveFocus(event: KeyboardEvent, lines: ArrayLike<HTMLElement>) {
  const step = steps[event.key]
  if (!step || !lines.length) return
  event.preventDefault()
  const current = Array.from(lines).indexOf(document.activeElement as HTMLElement)
  const next = current < 0 && step < 0 ? lines.length - 1 : current + step
  lines[(next + lines.length) % lines.length]?.focus()
}
