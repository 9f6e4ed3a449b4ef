/** The index of the child of a list that an event is for, or -1. */
export const childAt = (list: HTMLElement, { target }: Event) =>
  [...list.children].findIndex((child) => child.contains(target as Node))

/**
 * Answers what tells the row of an event: the one on which its gesture began. Ranks change, and new rows push the others
 * on, between the two presses of a double-click, and even between a press and its click.
 */
export function notePresses<Row>(list: HTMLElement, rowAt: (event: Event) => Row | undefined) {
  let pressed: Row | undefined
  function note(press: MouseEvent) {
    const isSecond = press.detail === 2
    if (!isSecond || !pressed) pressed = rowAt(press)
  }
  list.addEventListener('mousedown', note, true)
  // The first press of a double-click may fall elsewhere.
  list.addEventListener('mouseleave', () => (pressed = undefined))
  return (event: Event) => pressed ?? rowAt(event)
}
