// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mergeRecords } from '@/contract/parseRecord'

/**
 * Stands for the main process's store, which each page storage in these tests reads and writes. No
 * hook empties it, so texts written by one test are still there in the next.
 */
const stored: Record<string, string> = {}
const merge = vi.fn(
  async (key: string, members: string) => void (stored[key] = mergeRecords(stored[key], members)),
)
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    id: 1,
    api: {
      storage: { merge, get: async (key: string) => stored[key] },
      platform: { getWindowById: async () => undefined },
      logger: { log: async () => undefined },
    },
  }),
}))

/**
 * Loaded only here because the mock's factory uses `merge` and `stored`, which must exist by the
 * time the module asks for `zuf`.
 */
const { initStorage } = await import('./pageStorage')

// The fake clock has to be in place before `initStorage` sets its interval, or advancing the time
// would not trigger the writes.
beforeEach(() => {
  vi.useFakeTimers()
  merge.mockClear()
})
afterEach(() => vi.useRealTimers())

it.each([undefined, 'null', '{"broken', '[1'])('starts empty from %s', async (text) => {
  Object.assign(stored, { allStorage: text })
  expect((await initStorage()).data).toEqual({ 'system.setting': {} })
})

it('writes many changes at once, and nothing when nothing has changed', async () => {
  const storage = await initStorage()
  for (const count of [1, 2, 3]) storage.set('count', count)
  // Spans three turns of 30 seconds: the first writes all that has changed, the other two find
  // nothing and return early.
  await vi.advanceTimersByTimeAsync(90_000)
  expect(merge).toHaveBeenCalledOnce()
  expect((await initStorage()).get('count')).toBe(3)
})

it('writes work at once, with the settings that wait', async () => {
  const storage = await initStorage()
  storage.set('zoom', 2)
  expect(merge).not.toHaveBeenCalled()
  // Not awaited on purpose: `merge` is reached before the first pause, so the text is already
  // there on the next line.
  void storage.keep('600000.XSHG6', ['line'])
  expect(JSON.parse(stored.allStorage!)).toMatchObject({ zoom: 2, '600000.XSHG6': ['line'] })
})

it('tries again with what could not be written', async () => {
  const storage = await initStorage()
  storage.set('tab', 'a')
  merge.mockRejectedValueOnce(new Error('disk full'))
  await expect(storage.storage()).rejects.toThrow('disk full')
  await storage.storage()
  expect(JSON.parse(stored.allStorage!)).toMatchObject({ tab: 'a' })
})

it('leaves what other windows have written, and takes it when the user comes', async () => {
  const [main, settings] = [await initStorage(), await initStorage()]
  main.set('tabs', ['new'])
  main.set('width', 1)
  await main.storage()
  settings.set('isAutoLogin', true)
  settings.set('width', 2)
  await settings.storage()
  expect(JSON.parse(stored.allStorage!)).toMatchObject({ tabs: ['new'], isAutoLogin: true })

  const caughtUp = main.catchUp()
  // Set while the read is under way: 3 has to win over the stored 2, while `isAutoLogin` is still
  // taken over.
  main.set('width', 3)
  await caughtUp
  expect([main.get('isAutoLogin'), main.get('width')]).toEqual([true, 3])
})
