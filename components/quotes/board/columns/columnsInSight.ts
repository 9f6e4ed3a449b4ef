/** Columns beside those in sight are ready before they are scrolled to. */
const SPARE = 2

/** The indices of the frozen columns, and of the others that a scrolled board shows. */
export function columnsInSight(
  widths: readonly number[],
  frozen: number,
  scrolled: number,
  room: number,
): number[] {
  const inSight: boolean[] = []
  let end = 0
  widths.forEach((width, index) => {
    const start = end
    end += width
    inSight[index] = index < frozen || (end > scrolled && start < scrolled + room)
  })
  const isNear = (index: number) =>
    inSight.slice(Math.max(0, index - SPARE), index + SPARE + 1).includes(true)
  return widths.map((_, index) => index).filter(isNear)
}
