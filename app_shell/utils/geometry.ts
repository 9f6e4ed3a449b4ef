/** The side over which the pointer left an element. */
export const MouseSide = { Top: 0, Right: 1, Bottom: 2, Left: 3, None: 4 } as const
export type MouseSide = (typeof MouseSide)[keyof typeof MouseSide]

export function getMouseDirection({
  target,
  clientX,
  clientY,
}: Pick<MouseEvent, 'target' | 'clientX' | 'clientY'>): MouseSide {
  const { left, top, width, height } = (target as Element).getBoundingClientRect()
  if (width < 0.0001) return MouseSide.None
  const x = clientX - (left + width / 2)
  const y = top + height / 2 - clientY
  // The diagonals cut the element into four wedges, one for each side.
  const isBeside = Math.abs(y) * width < Math.abs(x) * height
  if (isBeside) return x > 0 ? MouseSide.Right : MouseSide.Left
  return y > 0 ? MouseSide.Top : MouseSide.Bottom
}

/** The distance of an element from the top of the page. */
export function getNodeOffsetTop(element: HTMLElement): number {
  const parent = element.offsetParent
  return element.offsetTop + (parent instanceof HTMLElement ? getNodeOffsetTop(parent) : 0)
}
