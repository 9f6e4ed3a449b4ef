/** Where each key leads from a line, or from none. */
const ways: Record<string, (current: number) => number> = {
  ArrowDown: (current) => current + 1,
  ArrowUp: (current) => (current < 0 ? -1 : current - 1),
  Home: () => 0,
  End: () => -1,
}

/** The line that has the focus or else, in a list just opened, the chosen one. */
function presentOf(lines: HTMLElement[]) {
  const focused = lines.indexOf(document.activeElement as HTMLElement)
  return focused < 0
    ? lines.findIndex((line) => line.getAttribute('aria-current') === 'true')
    : focused
}

/** Moves the focus among the lines of a menu or list by the arrow keys, Home and End. False for any other key. */
export function moveFocus(event: KeyboardEvent, lines: ArrayLike<HTMLElement>) {
  const way = ways[event.key]
  if (!way || !lines.length) return false
  event.preventDefault()
  const next = way(presentOf(Array.from(lines)))
  lines[(next + lines.length) % lines.length]?.focus()
  return true
}
