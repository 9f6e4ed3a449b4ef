type Entry = { id: number }

const FEWEST = 2
const MOST = 20

export const isAmong = (entries: readonly Entry[], { id }: Partial<Entry>) =>
  entries.some((entry) => entry.id === id)

/** A copy without the selected entries, wherever they stand. */
export function pickClone<T>(target: T, selected: readonly Entry[]): T {
  if (typeof target !== 'object' || target === null) return target
  const kept = Object.entries(target)
    .filter(([, value]) => !(value && isAmong(selected, value as Entry)))
    .map(([name, value]) => [name, pickClone<unknown>(value, selected)] as const)
  return (Array.isArray(target) ? kept.map(([, value]) => value) : Object.fromEntries(kept)) as T
}

/** Why a list may not get from one length to another, if it may not. */
export function refusalOf(before: number, after: number): string | undefined {
  if (after > before && after > MOST) return '已选指数超过20个，请重新选择'
  if (after < before && after < FEWEST) return '已选指数最少保留2个，请重新选择'
}

/** Gathers the selection, in its own order, one place above or below its first member. */
export function shift<T extends Entry>(list: readonly T[], selection: readonly T[], step: -1 | 1) {
  const first = list.findIndex((entry) => isAmong(selection, entry))
  const others = list.filter((entry) => !isAmong(selection, entry))
  return others.toSpliced(Math.max(0, first + step), 0, ...selection)
}
