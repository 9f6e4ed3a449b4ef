/**
 * Tells on which row of a list the gesture under way began. Ranks change, and new rows push the others on, between the
 * two presses of a double-click, and even between a press and its click.
 */
export function notePresses<Row>(list: HTMLElement, rowAt: (press: MouseEvent) => Row | undefined) {
  let pressed: Row | undefined
  function note(press: MouseEvent) {
    const isSecond = press.detail === 2
    if (!isSecond || !pressed) pressed = rowAt(press)
  }
  list.addEventListener('mousedown', note, true)
  // The first press of a double-click may fall elsewhere.
  list.addEventListener('mouseleave', () => (pressed = undefined))
  return () => pressed
}
