import type { ChartBorder, Pen } from '../types'

/** Fills the part of a window in which values stand, with one colour or from one to another. */
export function drawBackground(
  pen: Pen,
  border: ChartBorder,
  colors: readonly string[],
  angle = 0,
): void {
  const [first, second] = colors
  if (!first || colors.length > 2) return
  const left = border.GetLeft()
  const top = border.GetTopEx()
  const width = border.GetWidth()
  const height = border.GetHeightEx()
  if (second) {
    const gradient =
      angle === 0
        ? pen.createLinearGradient(left, top, left, top + height)
        : pen.createLinearGradient(left, top, left + width, top)
    gradient.addColorStop(0, first)
    gradient.addColorStop(1, second)
    pen.fillStyle = gradient
  } else pen.fillStyle = first
  pen.fillRect(left, top, width, height)
}
