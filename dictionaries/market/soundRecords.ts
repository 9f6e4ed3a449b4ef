import { isRecord } from '@/contract/kinds'

/** Digits in them name something: "510050" underlies an option. */
const naming = /code|name|abbr|description|underlying/

/** Of any other field, a text that reads as a figure is one. */
export function soundValue(field: string, value: unknown) {
  if (typeof value !== 'string' || !value.trim() || naming.test(field)) return value
  const figure = Number(value)
  return Number.isFinite(figure) ? figure : value
}

/**
 * Puts the figures in a server's answer right, in place, whatever it is made of. What stands in a list is called as the
 * list; the cells of a table are called as its fields.
 */
export function soundRecords<T>(part: T, names: string | readonly string[] = '', place = 0): T {
  if (typeof part === 'string')
    return soundValue(typeof names === 'string' ? names : (names[place] ?? ''), part) as T
  if (Array.isArray(part))
    for (let i = 0; i < part.length; i++) part[i] = soundRecords<unknown>(part[i], names, i)
  else if (isRecord(part)) {
    const record: Record<string, unknown> = part
    const fields = Array.isArray(record.fields) ? (record.fields as string[]) : undefined
    for (const name in record) record[name] = soundRecords(record[name], fields ?? name)
  }
  return part
}
