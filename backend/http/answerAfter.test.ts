/*
 * Checks over HTTP that an answer can begin before its work is done. Each request begins new work,
 * which the test then ends or fails by hand.
 */
import { afterAll, expect, it } from 'vitest'
import { answerAfter } from './answerAfter'
import { listen } from './server'

let work: { end: () => void; fail: () => void }
const beginWork = () =>
  new Promise<void>((end, reject) => (work = { end, fail: () => reject(new Error('no bars')) }))

const server = await listen({
  port: 0,
  routes: [{ path: '/long', answer: () => answerAfter(beginWork(), () => ({ bars: 6 }), 0) }],
  sockets: [],
  interfere: (_call, answer) => answer(),
})
afterAll(server.close)

it('begins to answer while it still works, and breaks off when that fails', async () => {
  const address = `http://127.0.0.1:${server.port}/long`
  // Returns while the work is still pending; if the answer waited for it, the test would hang
  // here.
  const answer = await fetch(address)
  work.end()
  expect(await answer.json()).toEqual({ bars: 6 })
  const broken = await fetch(address)
  // Status 200 is already out, so the failure shows in the body.
  work.fail()
  await expect(broken.json()).rejects.toThrow()
})
