/** Where floating boxes stand. All sizes and positions are in px of the window. */

export interface Size {
  width: number
  height: number
}

export interface Point {
  left: number
  top: number
}

export type Box = Size & Point

const listPositions = {
  bottom: { side: 'below', align: 'left' },
  bottomLeft: { side: 'below', align: 'left' },
  bottomMiddle: { side: 'below', align: 'middle' },
  bottomRight: { side: 'below', align: 'right' },
  top: { side: 'above', align: 'left' },
  topRight: { side: 'above', align: 'right' },
  right: { side: 'beside', align: 'left' },
} as const

export type ListPosition = keyof typeof listPositions

const within = (value: number, highest: number) => Math.max(0, Math.min(value, highest))

/** A list that opens at its button. It never leaves the page. */
export function atButton(
  button: Box,
  list: Size,
  page: Size,
  position: ListPosition,
  offset = 0,
): Point {
  const { side, align } = listPositions[position]
  const spare = button.width - list.width
  const shift = { left: 0, middle: spare / 2, right: spare }[align]
  const left = side === 'beside' ? button.left + 50 : button.left + shift
  const top = {
    below: button.top + button.height + offset,
    above: button.top - list.height,
    beside: button.top,
  }[side]
  return {
    left: within(left, page.width - list.width),
    top: within(top, page.height - list.height),
  }
}

/**
 * A menu at the pointer. Without room to the right it opens to the left; without room below it
 * moves up, a little aside from the pointer so that no item lies under it.
 */
export function atPointer(pointer: Point, menu: Size, page: Size): Point {
  const opensLeft = pointer.left + menu.width > page.width
  const movesUp = pointer.top + menu.height > page.height
  const left = opensLeft ? pointer.left - menu.width : pointer.left + (movesUp ? 5 : 0)
  const top = movesUp ? page.height - menu.height : pointer.top
  return { left: Math.max(0, left), top: Math.max(0, top) }
}

/** A submenu beside its line: on the right where there is room, and no lower than the page's end. */
export function besideLine(line: Box, menu: Size, page: Size): Point {
  const right = line.left + line.width - 1
  const left = right + menu.width > page.width ? line.left - menu.width + 1 : right
  return { left: Math.max(0, left), top: within(line.top, page.height - menu.height) }
}

/**
 * A catalogue at its icon: above it in the lower half of the page, below it in the upper half, and
 * no higher than the room there.
 */
export function atIcon(icon: Box, content: Size, page: Size): Point & { height: number } {
  const below = icon.top + icon.height
  const opensUp = icon.top >= page.height / 2
  const height = Math.min(content.height, opensUp ? icon.top : page.height - below)
  const left = within(icon.left, page.width - content.width)
  return { left, top: opensUp ? icon.top - height : below, height }
}
