import { atButton, type ListPosition } from './placement'

/** Shows a popover at its button. It lies in the top layer: no panel cuts it off, whatever its own overflow is. */
export function showAtButton(
  list: HTMLElement,
  button: HTMLElement,
  position: ListPosition,
  offset?: number,
) {
  list.showPopover()
  const { left, top } = atButton(
    button.getBoundingClientRect(),
    list.getBoundingClientRect(),
    { width: innerWidth, height: innerHeight },
    position,
    offset,
  )
  return { left: `${left}px`, top: `${top}px` }
}
