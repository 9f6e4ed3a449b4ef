import type { RecordStore } from '../../records/store'

/** The body of a record: JSON text in base 64. What cannot be read is none. */
export function openRecord<T>(value: string): T | undefined {
  try {
    return JSON.parse(Buffer.from(value, 'base64').toString('utf8')) as T
  } catch {
    return undefined
  }
}

export const sealRecord = (body: object) => Buffer.from(JSON.stringify(body)).toString('base64')

/** A user's records of a family with their bodies opened. */
export const readRecords = <T>(store: Pick<RecordStore, 'list'>, userId: string, family: string) =>
  store.list(userId, family).flatMap(({ id, value }) => {
    const body = openRecord<T & object>(value)
    return body ? [Object.assign(body, { id })] : []
  })
