/** What must hear that it is left: a field tells its value then, an embedded page has keys of its own. */
const LEFT = 'input, textarea, [contenteditable], iframe'

/** Who presses a tab wants to see what it names, and goes on with the keys of the table or chart that had them. */
export function keepKeyboard(event: MouseEvent) {
  const isTab = (event.target as Element).closest('[role="tab"]')
  if (isTab && !document.activeElement?.matches(LEFT)) event.preventDefault()
}
