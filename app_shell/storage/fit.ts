import { isRecord, recordsIn } from '@/contract/kinds'

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/** What is stored, as far as it has the form of the default: in a record, member by member, and of a list of records the records. */
export function fit<T>(stored: unknown, fallback: T, { fillsIn = true } = {}): T {
  if (stored === undefined || stored === null) return fallback
  if (fallback === undefined || fallback === null) return stored as T
  if (kindOf(stored) !== kindOf(fallback)) return fallback
  if (Array.isArray(stored) && Array.isArray(fallback) && isRecord(fallback[0])) {
    const readable = recordsIn(stored)
    return (readable.length < stored.length ? readable : stored) as T
  }
  if (!isRecord(stored) || !isRecord(fallback)) return stored as T
  const members = Object.entries(fillsIn ? { ...fallback, ...stored } : stored)
  return Object.fromEntries(
    members.map(([name, value]) => [name, fit(value, fallback[name], { fillsIn })]),
  ) as T
}
