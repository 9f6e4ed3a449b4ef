import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { decodeIds, encodeIds, keepUnknown } from './idList'

const known = new Set(['a', 'b', 'c'])

test.each([
  ['reordered', ['a', 'x', 'b', 'c'], ['c', 'a', 'b'], ['c', 'a', 'x', 'b']],
  ['its predecessor removed', ['a', 'b', 'x'], ['a'], ['a', 'x']],
  ['at the start', ['x', 'a'], ['b', 'a'], ['x', 'b', 'a']],
  ['several', ['a', 'x', 'y', 'b'], ['b', 'a'], ['b', 'a', 'x', 'y']],
])('an id without a security keeps its place: %s', (_, stored, next, result) => {
  expect(keepUnknown(stored, known, next)).toEqual(result)
})

test('ids travel as they are stored by every client', () => {
  expect(encodeIds(['264172', '1'])).toBe(btoa('264172,1'))
  expect(decodeIds(encodeIds(['9223372036854775807', '1']))).toEqual(['9223372036854775807', '1'])
  expect(decodeIds('')).toEqual([])
})

const security = (secuid: string) => ({
  secuid,
  prod_code: `code ${secuid}`,
  finance_mic: 'XSHG',
  hscode: `code ${secuid}.XSHG`,
})

vi.mock('../zuf', () => ({
  zuf: {
    api: {
      storage: {
        get: async () =>
          JSON.stringify({ serverlist: [{ name: 'User', value: 'http://records' }] }),
      },
      user: { userInfo: async () => JSON.stringify({ userInfo: { userId: 'u1' } }) },
      logger: { log: async () => undefined },
      individual: { updateOptional: async () => undefined },
      fin: {
        plate: {
          // The code table has forgotten the security 3.
          getSecurityBySecuid: async (ids: string[]) =>
            ids
              .filter((id) => id !== '3')
              .map(security)
              .toReversed(),
          getSecurityByHsCode: async (keys: string[]) =>
            keys.flatMap((key) => {
              const [id] = /\d+/.exec(key) ?? []
              return key.includes('unknown') ? [] : { ...security(id!), finance_mic: 'QPLRVT' }
            }),
        },
      },
    },
  },
}))
vi.mock('../embedded/pages', () => ({ optionalEventToHomePage: () => undefined }))

const { provideRecordPost } = await import('./request')
const { useOptionalsStore } = await import('../store/optionals')

const post = vi.fn()
provideRecordPost(post)

beforeEach(() => {
  setActivePinia(createPinia())
  post.mockReset()
})

const stored = { id: '9007199254740993', name: '自选股', value: encodeIds(['1', '2', '3', '4']) }

test('a reordered list keeps its order, and the security that a look-up missed', async () => {
  post.mockResolvedValueOnce({ code: 200, data: { items: [stored] } })
  const lists = useOptionalsStore()
  await lists.getData()
  expect(lists.data.default!.items.map(({ secuid }) => secuid)).toEqual(['1', '2', '4'])

  post.mockResolvedValueOnce({ code: 200 })
  await lists.moveTop({ items: [security('4')] })
  expect(post.mock.lastCall).toEqual([
    'http://records',
    expect.objectContaining({ type: 3, id: stored.id, value: encodeIds(['4', '1', '2', '3']) }),
  ])
})

test('a list that the service refuses to change stays as it was, and nothing is lost without an answer', async () => {
  const lists = useOptionalsStore()
  vi.useFakeTimers()
  post.mockRejectedValueOnce(new Error('lost'))
  expect(await lists.getData()).toBe(false)
  await expect(lists.addStock({ items: [security('5')] })).rejects.toThrow('no watch list')

  post.mockResolvedValue({ code: 200, data: { items: [stored] } })
  await vi.advanceTimersByTimeAsync(2_000)
  vi.useRealTimers()
  expect(lists.isLoaded).toBe(true)

  post.mockResolvedValue({ code: 500 })
  await expect(lists.removeStock({ items: [security('1')] })).rejects.toThrow()
  expect(lists.data.default!.items).toHaveLength(3)
})

test('what a board adds is kept as the code table lists it, each once', async () => {
  post.mockResolvedValue({ code: 200, data: { items: [stored] } })
  const lists = useOptionalsStore()
  await lists.getData()
  const fund = { prod_code: 'code 7', finance_mic: 'OF', last_px: 1.5 }
  await lists.addStock({ items: [fund] })
  await lists.addStock({ items: [fund] })
  expect(post.mock.lastCall![1]).toMatchObject({ value: encodeIds(['1', '2', '3', '4', '7']) })
  expect(lists.data.default!.items.at(-1)).toEqual({ ...security('7'), finance_mic: 'QPLRVT' })

  const unknown = { prod_code: 'unknown', finance_mic: 'XSHG' }
  await expect(lists.addStock({ items: [unknown] })).rejects.toThrow('unknown.XSHG')
  expect(lists.data.default!.items).toHaveLength(4)
})

test('lists keep their keys when they are loaded again', async () => {
  const other = { id: '5', name: '银行', value: '' }
  post.mockResolvedValue({ code: 200, data: { items: [stored, other] } })
  const lists = useOptionalsStore()
  await lists.getData()
  await lists.renameGroup({ groupId: 'custom银行', groupName: '券商' })
  await lists.getData()
  post.mockResolvedValue({ code: 200, data: '6' })
  expect(await lists.addGroup({ groupName: '银行' })).toBe('custom银行#2')
})
