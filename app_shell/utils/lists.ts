/** Moves an index in a list by a step, within 0 and the largest one. */
export function setIndex(index: number, direction: string, step: number, max: number): number {
  if (direction === 'up') return Math.max(0, index - step)
  return direction === 'down' ? Math.max(0, Math.min(index + step, max)) : index
}

/** The list with some of its entries behind the one at an index, or at the top for -1. */
export function putBehind<T>(list: readonly T[], moved: readonly T[], index: number): T[] {
  const isMoved = new Set(moved)
  const others = (part: readonly T[]) => part.filter((entry) => !isMoved.has(entry))
  return [...others(list.slice(0, index + 1)), ...moved, ...others(list.slice(index + 1))]
}

/** Whether a list has an id that is not among the seen ones, a text joined by commas. */
export function hasNewMenuIds(ids: unknown = [], seen = ''): boolean {
  if (!Array.isArray(ids)) return false
  const known = new Set(seen.split(',').map((id) => id.trim()))
  return ids.map((id) => String(id).trim()).some((id) => id !== '' && !known.has(id))
}
