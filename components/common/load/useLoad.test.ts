/*
 * Checks how `useLoad` turns a subject and a request into a state and data, and when it asks
 * again. `start` runs it in a scope of its own and collects its requests unanswered, so each test
 * settles them by index, in whatever order it needs. The network and the view's activity are
 * reactive objects shared by all tests; a test that switches one off has to switch it on again
 * before it ends.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick, reactive, ref } from 'vue'
import { Refused } from '@/market_data/requests/refused'
import { noteAnswer, noteSilence } from '@/market_data/silence'
import { useLoad } from './useLoad'

const common = reactive({ networkStatus: 'ONLINE' })
// `vi.mock` is moved above the imports, before `common` exists. This works because the object is
// read only when the store is asked for.
vi.mock('@/app_shell/store/common', () => ({ useCommonStore: () => common }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
const view = reactive({ isActive: true })
vi.mock('../viewActivity', () => ({ useViewActivity: () => view }))

interface Request {
  handle: AbortController
  resolve: (rows: string[]) => void
  reject: (reason: unknown) => void
}

function start(first: string | null = 'a') {
  const code = ref(first)
  // The subject's getter reads this, so a change makes it build a new object with the same
  // content.
  const unrelated = ref(0)
  const requests: Request[] = []
  const scope = effectScope()
  const load = scope.run(() =>
    useLoad(
      () => (code.value && unrelated.value >= 0 ? { code: code.value } : undefined),
      (_, handle) =>
        new Promise<string[]>((resolve, reject) => requests.push({ handle, resolve, reject })),
    ),
  )!
  // Lets watchers and the callbacks of settled promises run before the result is read.
  async function shown() {
    await nextTick()
    await nextTick()
    return [load.state.value, load.data.value]
  }
  return { ...load, code, unrelated, requests, scope, shown }
}

// The last case rejects with a plain object instead of a `Refused`, and has to count as a refusal
// all the same.
it.each<[string, (request: Request) => void, unknown[]]>([
  ['no answer yet', () => {}, ['loading', undefined]],
  ['rows', ({ resolve }) => resolve(['x']), ['ready', ['x']]],
  ['no rows', ({ resolve }) => resolve([]), ['empty', []]],
  ['a failure', ({ reject }) => reject(new Error('down')), ['failed', undefined]],
  ['a refusal', ({ reject }) => reject(new Refused()), ['refused', undefined]],
  [
    'a refusing reply',
    ({ reject }) => reject({ error_code: 2, code: 401 }),
    ['refused', undefined],
  ],
])('tells of %s', async (_, answer, expected) => {
  const { requests, shown } = start()
  answer(requests[0]!)
  expect(await shown()).toEqual(expected)
})

it('empties for another subject, and drops what comes late for the one before', async () => {
  const { code, requests, shown } = start()
  requests[0]!.resolve(['a'])
  await shown()
  code.value = 'b'
  expect(await shown()).toEqual(['loading', undefined])
  code.value = 'c'
  await shown()
  expect(requests[1]!.handle.signal.aborted).toBe(true)
  requests[2]!.resolve(['c'])
  // The replaced request answers last, when "c" is already there, and must not overwrite it.
  requests[1]!.resolve(['b'])
  expect(await shown()).toEqual(['ready', ['c']])
})

it('asks nothing without a subject, nor for one that is only written anew', async () => {
  const { code, unrelated, requests, shown } = start(null)
  expect(await shown()).toEqual(['idle', undefined])
  code.value = 'a'
  await shown()
  unrelated.value++
  await shown()
  expect(requests).toHaveLength(1)
  code.value = null
  await shown()
  // The subject has gone by now, so even a good answer leaves the state idle.
  requests[0]!.resolve(['a'])
  expect(await shown()).toEqual(['idle', undefined])
})

it('keeps its figures through a refresh that fails, but not through one that is refused', async () => {
  const { reload, requests, shown } = start()
  requests[0]!.resolve(['a'])
  await shown()
  // The promise is not awaited, since the request is settled only by the next line.
  void reload()
  requests[1]!.reject(new Error('down'))
  expect(await shown()).toEqual(['ready', ['a']])
  void reload()
  requests[2]!.reject(new Refused())
  expect(await shown()).toEqual(['refused', undefined])
})

it.each([
  ['the network', (isThere: boolean) => (common.networkStatus = isThere ? 'ONLINE' : 'OFFLINE')],
  ['the user', (isThere: boolean) => (view.isActive = isThere)],
])('asks again after a failure, and only then, when %s comes back', async (_, setThere) => {
  const { reload, requests, shown } = start()
  async function leaveAndReturn() {
    setThere(false)
    // A watcher compares values when it runs, so leaving and returning within one tick would go
    // unnoticed.
    await shown()
    setThere(true)
    await shown()
  }
  requests[0]!.reject(new Error('down'))
  await leaveAndReturn()
  requests[1]!.resolve(['a'])
  await leaveAndReturn()
  expect(await shown()).toEqual(['ready', ['a']])
  // The first return followed a failure and sent the second request; the other followed a success
  // and sent none.
  expect(requests).toHaveLength(2)

  // A failure counts also under figures that have stayed.
  void reload()
  requests[2]!.reject(new Error('down'))
  await leaveAndReturn()
  requests[3]!.resolve(['b'])
  expect(await shown()).toEqual(['ready', ['b']])

  // Rights may have been granted since.
  void reload()
  requests[4]!.reject(new Refused())
  await leaveAndReturn()
  requests[5]!.resolve(['c'])
  expect(await shown()).toEqual(['ready', ['c']])
})

it('asks again for what has failed, while the user sees that it is missing', async () => {
  vi.useFakeTimers()
  // Real timers come back even if an expectation below fails.
  onTestFinished(() => void vi.useRealTimers())
  const { requests, shown } = start()
  async function wait() {
    await vi.advanceTimersByTimeAsync(70_000)
    return requests.length
  }
  requests[0]!.reject(new Error('busy'))
  expect(await wait()).toBe(2)
  requests[1]!.reject(new Error('busy'))
  await shown()
  view.isActive = false
  // Another 70 seconds pass out of the user's sight without a request. The third one goes out on
  // the return, and after its success waiting adds no more.
  expect(await wait()).toBe(2)
  view.isActive = true
  await shown()
  requests[2]!.resolve(['a'])
  expect([await wait(), await shown()]).toEqual([3, ['ready', ['a']]])
})

it('asks at once, but not without end, when servers are heard again', async () => {
  const { requests, shown } = start()
  async function failThenHear(note: () => void) {
    // The silence has to be noted before the failure arrives, and the answer after it.
    note()
    requests.at(-1)!.reject(new Error('no answer'))
    await shown()
    noteAnswer()
    return requests.length
  }
  // Nothing was silent here, so hearing a server gives no reason to repeat the request at once.
  expect(await failThenHear(() => {}), 'refused by the server itself').toBe(1)
  noteSilence()
  noteAnswer()
  expect(requests).toHaveLength(2)
  // Request two was itself sent on hearing the servers, so its failure does not bring a third at
  // once. Otherwise a server that fails one request while answering others would be asked in a
  // loop.
  expect(await failThenHear(noteSilence), 'silent alone').toBe(2)
})

it('cancels its request when the panel goes', () => {
  const { requests, scope } = start()
  // Stopping the scope does here what unmounting does for a component.
  scope.stop()
  expect(requests[0]!.handle.signal.aborted).toBe(true)
})
