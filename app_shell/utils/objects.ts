type Members = Record<string, unknown>

/** True for lists too. */
export const isObject = (value: unknown): value is object =>
  typeof value === 'object' && value !== null

export const isUndefined = (value: unknown): value is undefined => value === undefined

const copy = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(copy)
  if (!isObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, copy(member)]))
}

/** Copies all nested objects and lists; functions are shared. Nothing for a false value. */
export const deepClone = <T>(value: T) =>
  (value ? copy(value) : undefined) as T extends object ? T : undefined

/** Compares member by member, by their names. */
export function isEqual(a: unknown, b: unknown, isSameEnough = false): boolean {
  if (!isObject(a) || !isObject(b)) return a === b
  if (isSameEnough && a === b) return true
  if (a instanceof Date || b instanceof Date) return Number(a) === Number(b)
  const names = Object.keys(a)
  return (
    names.length === Object.keys(b).length &&
    names.every((name) => isEqual((a as Members)[name], (b as Members)[name]))
  )
}

/** Cuts a list into chunks, in place. */
export function arraytoTwoDimension<T>(list: T[], length: number): T[][] {
  const chunks = list as unknown[]
  for (let i = 0; i < chunks.length; i++) {
    chunks.splice(i, length, chunks.slice(i, i + length))
  }
  return chunks as T[][]
}
