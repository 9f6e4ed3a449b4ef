import { isRecord, recordsIn } from '@/contract/kinds'

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/** Takes from what is stored all that has the form of the default: members of records one by one, and records of a list. */
export function fit<T>(stored: unknown, fallback: T, { fillsIn = true } = {}): T {
  if (stored === undefined || stored === null) return fallback
  if (fallback === undefined || fallback === null) return stored as T
  if (kindOf(stored) !== kindOf(fallback)) return fallback
  if (Array.isArray(fallback) && isRecord(fallback[0])) return recordsIn(stored) as T
  if (!isRecord(stored) || !isRecord(fallback)) return stored as T
  const members = Object.entries(fillsIn ? { ...fallback, ...stored } : stored)
  return Object.fromEntries(
    members.map(([name, value]) => [name, fit(value, fallback[name], { fillsIn })]),
  ) as T
}
