import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { callbackRecord, revive, serialise } from './relayValues'

const shared = { a: 1 }

it.each([
  [new Date(0), { __zuf_type: 'date', value: '1970-01-01T00:00:00.000Z' }],
  [12n, { __zuf_type: 'bigint', value: '12' }],
  [/a+/gi, { __zuf_type: 'regexp', source: 'a+', flags: 'gi' }],
  [() => 1, { __zuf_type: 'function' }],
  [{ a: undefined, b: null }, { b: null }],
  [
    { first: shared, second: shared },
    { first: { a: 1 }, second: { __zuf_type: 'circular' } },
  ],
  [reactive({ list: [{ a: 1 }] }), { list: [{ a: 1 }] }],
])('makes %o plain', (value, plain) => {
  expect(serialise(value)).toEqual(plain)
})

it('turns callbacks into functions again, wherever they stand, and leaves other records', () => {
  const callBack = vi.fn()
  const date = { __zuf_type: 'date', value: '' }
  const revived = revive({ list: [callbackRecord('5')], date }, callBack) as {
    list: ((...args: unknown[]) => void)[]
    date: unknown
  }
  revived.list[0]?.(1, 2)
  expect(callBack).toHaveBeenCalledWith('5', [1, 2])
  expect(revived.date).toEqual(date)
})
