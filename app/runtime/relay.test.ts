/*
 * Checks which host page a relayed call reaches and how it fails when that page is missing, silent
 * or gone. The tests open fake pages, register namespaces for them and then call through
 * relayCalls as another page would. Registrations sit in a map of the relay module that outlives a
 * test, so a test registers the names it relies on itself.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { connectPage, type Page } from './bridge/pages'
import { relayCalls, type RelayCall } from './relay'

const pages: Page[] = []

/** A page that answers every call with its own name, or never. */
function open(id: number, answers = true) {
  const deliver = (text: string) => {
    const [, , reply] = JSON.parse(text) as [string, string, number]
    // An answer finds its call by the number that came third in the delivered text.
    if (answers) page.endpoint.receive(JSON.stringify(['done', reply, `page ${id}`]))
  }
  const page = connectPage(deliver, id, () => undefined)
  pages.push(page)
  return page
}

const ask = (caller: Page, namespace: string, timeout?: number) =>
  relayCalls['relay.call'](caller, {
    namespace,
    method: 'get',
    args: [],
    timeout,
  } as never as RelayCall)

// splice(0) empties the list for the next test; a page that a test has closed itself gets a second
// leave here.
afterEach(() => pages.splice(0).forEach((page) => page.leave()))

it('finds the host with the longest beginning of the name; the last registration wins', async () => {
  const [caller, whole, old, part] = [open(1), open(2), open(3), open(4)]
  relayCalls['relay.register'](whole, 'api')
  relayCalls['relay.register'](old, 'api.fin')
  relayCalls['relay.register'](part, 'api.fin')
  expect(await ask(caller, 'api.fin.quote')).toBe('page 4')
  // Whole parts between dots are compared, so 'api.finance' is not under 'api.fin' and falls back
  // to 'api'.
  expect(await ask(caller, 'api.finance')).toBe('page 2')
  await expect(ask(caller, 'other')).rejects.toThrow('[zuf] 未找到该命名空间的宿主: other')

  part.leave()
  // The registration of page 4 is still in the map, so the call fails instead of falling back to
  // 'api' on page 2.
  await expect(ask(caller, 'api.fin.quote')).rejects.toThrow('api.fin.quote')
})

it('gives up on a host that does not answer', async () => {
  vi.useFakeTimers()
  const [caller, host] = [open(1), open(2, false)]
  relayCalls['relay.register'](host, 'api')
  // The rejection is expected before the clock moves, so that it never goes unhandled.
  const answer = expect(ask(caller, 'api')).rejects.toThrow('[zuf] 调用超时: api.get')
  await vi.advanceTimersByTimeAsync(10_000)
  await answer
  vi.useRealTimers()
})

it('fails the calls to a page that goes before it answers', async () => {
  const [caller, host] = [open(1), open(2, false)]
  relayCalls['relay.register'](host, 'api')
  const answer = ask(caller, 'api')
  host.leave()
  await expect(answer).rejects.toThrow('[zuf] 宿主页面已关闭: api')
})
