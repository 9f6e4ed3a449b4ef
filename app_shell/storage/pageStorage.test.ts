// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

const stored: Record<string, string> = {}
const set = vi.fn(async (key: string, value: string) => void (stored[key] = value))
vi.mock('../zuf', () => ({
  zuf: {
    id: 1,
    api: {
      storage: { set, get: async (key: string) => stored[key] },
      platform: { getWindowById: async () => undefined },
      logger: { log: async () => undefined },
    },
  },
}))

const { initStorage } = await import('./pageStorage')

beforeEach(() => {
  vi.useFakeTimers()
  set.mockClear()
})
afterEach(() => vi.useRealTimers())

it.each([undefined, 'null', '{"broken', '[1'])('starts empty from %s', async (text) => {
  Object.assign(stored, { allStorage: text })
  expect((await initStorage()).data).toEqual({ 'system.setting': {} })
})

it('writes many changes at once, and nothing when nothing has changed', async () => {
  const storage = await initStorage()
  for (const count of [1, 2, 3]) storage.set('count', count)
  await vi.advanceTimersByTimeAsync(90_000)
  expect(set).toHaveBeenCalledOnce()
  expect((await initStorage()).get('count')).toBe(3)
})

it('tries again with what could not be written', async () => {
  const storage = await initStorage()
  storage.set('tab', 'a')
  set.mockRejectedValueOnce(new Error('disk full'))
  await expect(storage.storage()).rejects.toThrow('disk full')
  await storage.storage()
  expect(JSON.parse(stored.allStorage!)).toMatchObject({ tab: 'a' })
})
