/** Reads a stored record. A missing or damaged text counts as an empty one, and the next write replaces it. */
export function parseRecord<T extends object>(text: string | undefined): Partial<T> {
  try {
    const value: unknown = JSON.parse(text || '{}')
    return typeof value === 'object' && value !== null ? value : {}
  } catch {
    return {}
  }
}

/** The stored record with other members in place of its own. */
export const mergeRecords = (stored: string | undefined, members: string) =>
  JSON.stringify({ ...parseRecord(stored), ...parseRecord(members) })
