/** An entry of a list that the user picks from. */
export interface Choice<Value = string> {
  name: string
  value: Value
}

export const namedAsTheyAre = (values: readonly string[]): Choice[] =>
  values.map((value) => ({ name: value, value }))

export const nameIn = <Value>(choices: readonly Choice<Value>[], chosen: Value) =>
  choices.find(({ value }) => value === chosen)?.name ?? ''

/**
 * The entry that a stored choice names, be that an entry or its bare value. What is damaged or no longer offered gives
 * the usual entry, known by its name or value, or else the first one.
 */
export function offered<Entry extends Choice<unknown>>(
  entries: readonly Entry[] = [],
  stored?: unknown,
  usual?: string,
): Entry | undefined {
  const wanted = stored && typeof stored === 'object' ? (stored as Partial<Entry>).value : stored
  return (
    entries.find(({ value }) => String(value) === String(wanted)) ??
    entries.find(({ name, value }) => usual && (name === usual || value === usual)) ??
    entries[0]
  )
}
