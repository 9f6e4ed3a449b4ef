import { vi } from 'vitest'
import type { UserDataRecord } from '@/contract/server'
import { Refusal } from './refusal'
import type { Family } from './request'

/** As it may come: some members are left out, or empty. */
export type AnyRecord = { id: string } & {
  [Name in keyof UserDataRecord]?: UserDataRecord[Name] | null
}

/** The record service of one user, for tests, which put its `send` in the place of the real one. */
export const service = {
  records: {} as Partial<Record<string, AnyRecord[]>>,
  /** Answers nothing, and does nothing. */
  isDown: false,
  refuses: (_operation: string, _fields: { id?: string }) => false,
  /** Called before an answer leaves; what it answers takes its place, also null, and a failure loses it. */
  onAnswer: (_operation: string, _fields: object): unknown => undefined,
  /** All that was written, in its order. */
  writes: [] as { operation: string; id?: string }[],
}

let lastId = 0

function serve(records: AnyRecord[], operation: string, { id, ...fields }: Partial<AnyRecord>) {
  const index = records.findIndex((record) => record.id === id)
  if (operation === 'get') return { items: structuredClone(records) }
  if (operation === 'add') return records[records.push({ ...fields, id: `new${++lastId}` }) - 1]!.id
  if (index < 0) throw new Refusal('no such record')
  if (operation === 'delete') records.splice(index, 1)
  else Object.assign(records[index]!, fields)
  return undefined
}

export async function send({ pid }: Family, operation: string, fields: Partial<AnyRecord> = {}) {
  if (service.isDown) throw new Error('down')
  if (operation !== 'get') service.writes.push({ operation, id: fields.id })
  if (service.refuses(operation, fields)) throw new Refusal('refused')
  const answer = serve((service.records[pid] ??= []), operation, fields)
  const other = await service.onAnswer(operation, fields)
  return other === undefined ? answer : other
}

/** Afterwards it is believed that nothing is there. Its test fakes `performance`. */
export const passTime = () => vi.advanceTimersByTime(10_000)
