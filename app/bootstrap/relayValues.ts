import { isRecord } from '@/contract/kinds'

const TYPE = '__zuf_type'

type Typed = { [TYPE]: string; [member: string]: unknown }

const typed = (type: string, members: object = {}): Typed => ({ [TYPE]: type, ...members })

/** Vue keeps the record that a reactive wrapper stands for under this name. */
const rawOf = (value: object) => (value as { __v_raw?: object }).__v_raw ?? value

/** The first rule that fits says what becomes of an object. */
const rules: [fits: (value: object) => boolean, plain: (value: never) => unknown][] = [
  [(value) => typeof value === 'function', () => typed('function')],
  [(value) => value instanceof ArrayBuffer || ArrayBuffer.isView(value), (value) => value],
  [
    (value) => value instanceof Error,
    ({ name, message, stack }: Error) => typed('error', { name, message, stack }),
  ],
  [(value) => value instanceof Date, (date: Date) => typed('date', { value: date.toISOString() })],
  [
    (value) => value instanceof RegExp,
    ({ source, flags }: RegExp) => typed('regexp', { source, flags }),
  ],
]

/** Plain data for another page; what cannot go there is named by its type. */
export function serialise(value: unknown, seen = new WeakSet()): unknown {
  if (typeof value === 'bigint' || typeof value === 'symbol')
    return typed(typeof value, { value: value.toString() })
  if (value === null || (typeof value !== 'object' && typeof value !== 'function')) return value
  const rule = rules.find(([fits]) => fits(value))
  if (rule) return rule[1](value as never)

  const raw = rawOf(value)
  if (seen.has(raw)) return typed('circular')
  seen.add(raw)
  try {
    return serialiseMembers(raw, seen)
  } catch {
    return throughJson(raw)
  }
}

function serialiseMembers(value: object, seen: WeakSet<object>) {
  const copy: Record<string, unknown> = Array.isArray(value)
    ? (new Array(value.length) as never)
    : {}
  for (const [name, member] of Object.entries(value))
    if (member !== undefined) copy[name] = serialise(member, seen)
  return copy
}

function throughJson(value: object) {
  try {
    return JSON.parse(JSON.stringify(value)) as unknown
  } catch {
    return typed('unserializable')
  }
}

/** Callbacks become functions again; every other typed record stays one. */
export function revive(value: unknown, callBack: (id: string, args: unknown[]) => void): unknown {
  if (Array.isArray(value)) return value.map((item) => revive(item, callBack))
  if (!isRecord(value) || ArrayBuffer.isView(value)) return value
  if (value[TYPE] === 'callback') return (...args: unknown[]) => callBack(String(value.id), args)
  if (value[TYPE] === 'function') return () => undefined
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, revive(member, callBack)]),
  )
}

export const callbackRecord = (id: string) => typed('callback', { id })
