import { reactive } from 'vue'
import { findFault, type Fault } from './faults'

export interface Row<Key extends string = string> {
  key: Key
  label: string
  placeholder?: string
  required?: boolean
  secret?: boolean
  readonly?: boolean
  /** The text is a number, an address or a code. */
  code?: boolean
  /** What the form starts with, when it is not empty. */
  initial?: string
  faults?: Fault<Record<Key, string>>[]
}

/** The values of a form whose rows are data, and what is wrong with each. */
export function useFormRows<Key extends string>(rows: readonly Row<Key>[]) {
  const all = (valueOf: (row: Row<Key>) => string) =>
    Object.fromEntries(rows.map((row) => [row.key, valueOf(row)])) as Record<Key, string>

  const values = reactive(all(({ initial = '' }) => initial)) as Record<Key, string>
  const errors = reactive(all(() => '')) as Record<Key, string>

  /** Answers whether a row is fine. Blanks alone are no text, but may belong to a password. */
  function check({ key, faults = [] }: Row<Key>): boolean {
    errors[key] = findFault(faults, values[key].trim() && values[key], values)
    return !errors[key]
  }

  return {
    values,
    errors,
    /** For a row that has just been left. */
    checkLeft: check,
    /** Stops at the first row that is not fine. */
    checkAll: () => rows.every(check),
  }
}
