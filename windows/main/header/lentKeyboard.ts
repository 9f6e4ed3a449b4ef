/** What had the keyboard before a press came to the header or its menus. */
let owner: HTMLElement | null = null

export function borrowKeyboard({ relatedTarget, currentTarget }: FocusEvent) {
  const isInside = (currentTarget as Element).contains(relatedTarget as Element | null)
  if (!isInside) owner = relatedTarget as HTMLElement | null
}

/** The view goes on where it was, also behind a dialog that the press opens. */
export function returnKeyboard() {
  owner?.focus({ preventScroll: true })
  owner = null
}
