/*
 * Joins two endpoints in one process and checks what a call carries, answers and refuses. The
 * caller offers nothing by name, so named calls are looked up in the host's table alone, while
 * callbacks travel the other way. Messages arrive by `setImmediate`, so an answer takes at least
 * one later turn.
 */
import { expect, it, vi } from 'vitest'
import { createEndpoint, type Endpoint } from './endpoint'

/** Two ends that hear each other a turn later, as over the real bridge. */
function createPair(calls: Record<string, (...args: never[]) => unknown>) {
  const caller: Endpoint = createEndpoint({
    // `host` is declared further down; it is read only when a message is delivered, and by then
    // both ends exist.
    send: (text) => setImmediate(() => host.receive(text)),
    find: () => undefined,
  })
  const host: Endpoint = createEndpoint({
    send: (text) => setImmediate(() => caller.receive(text)),
    find: (name) => calls[name] as never,
  })
  return { caller, host }
}

it('carries values that JSON has no words for', async () => {
  const { caller } = createPair({ echo: (value) => value })
  const values = [
    undefined,
    null,
    new Uint8Array([0, 255]),
    { list: [undefined, 1], deep: { bytes: new Uint8Array([7]) } },
    { __zuf: 'function', value: 'a record that looks like a stand-in' },
  ]
  for (const value of values) expect(await caller.call('echo', [value])).toEqual(value)
})

it('lets the other side call a function any number of times and use its answers', async () => {
  const { caller } = createPair({
    async sum(add: (value: number) => Promise<number>) {
      return (await add(1)) + (await add(2))
    },
  })
  const add = vi.fn((value: number) => value * 10)
  expect(await caller.call('sum', [add])).toBe(30)
  expect(add).toHaveBeenCalledTimes(2)
})

it('settles promises inside an answer one by one', async () => {
  let finish = (_: string) => {}
  const late = new Promise<string>((resolve) => (finish = resolve))
  const { caller } = createPair({ groups: () => [Promise.resolve('first'), late] })
  // The array arrives while `late` is still pending, because each promise in it has a reply number
  // of its own.
  const [first, second] = (await caller.call('groups', [])) as Promise<string>[]
  expect(await first).toBe('first')
  finish('second')
  expect(await second).toBe('second')
})

it('hands on failures, and refuses what is not offered', async () => {
  const circle: { again?: object } = {}
  circle.again = circle
  const { caller } = createPair({
    fail: () => Promise.reject(Object.assign(new TypeError('no disk'), { code: 'ENOSPC', circle })),
    circle: () => circle,
  })
  await expect(caller.call('fail', [])).rejects.toMatchObject({
    message: 'no disk',
    code: 'ENOSPC',
  })
  // The answer contains itself, so sending it throws inside `settle`, which then sends a failure
  // instead.
  await expect(caller.call('circle', [])).rejects.toThrow(Error)
  await expect(caller.call('missing', [])).rejects.toThrow('missing')
})

it('leaves nobody waiting for a side that has gone', async () => {
  const { caller } = createPair({ wait: () => new Promise(() => undefined) })
  const answer = caller.call('wait', [])
  // Closing resolves the waiting answer with undefined rather than rejecting it, here even before
  // the host has heard the call.
  caller.close()
  expect(await answer).toBeUndefined()
})
