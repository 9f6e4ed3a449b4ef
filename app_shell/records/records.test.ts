import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { computed } from 'vue'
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

/** Ids whose look-up fails. */
const failing = new Set<string>()

vi.mock('../zuf', () => ({
  zuf: fakeZuf({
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
          async getSecurityBySecuid(ids: string[]) {
            if (ids.some((id) => failing.has(id))) throw new Error('no answer')
            return ids
              .filter((id) => id !== '3')
              .map(security)
              .toReversed()
          },
          getSecurityByHsCode: async (keys: string[]) =>
            keys.flatMap((key) => {
              const [id] = /\d+/.exec(key) ?? []
              return key.includes('unknown') ? [] : { ...security(id!), finance_mic: 'QPLRVT' }
            }),
        },
      },
    },
  }),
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

test('a damaged record keeps no other from the user', async () => {
  post.mockResolvedValue({ code: 200, data: { items: [null, stored] } })
  const lists = useOptionalsStore()
  expect(await lists.getData()).toBe(true)
  expect(lists.data.default!.items).toHaveLength(3)
})

test('a list that the service refuses to change stays as it was, and nothing is lost without an answer', async () => {
  const lists = useOptionalsStore()
  vi.useFakeTimers()
  post.mockRejectedValueOnce(new Error('lost'))
  expect(await lists.getData()).toBe(false)
  await expect(lists.addStock({ items: [security('5')] })).rejects.toThrow('no watch list')

  post.mockResolvedValue({ code: 200, data: { items: [stored] } })
  await vi.advanceTimersByTimeAsync(5_000)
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

  await lists.removeStock({ items: [fund] })
  expect(post.mock.lastCall![1]).toMatchObject({ value: encodeIds(['1', '2', '3', '4']) })
})

test('a list shows its new name at once, and keeps its key when it is loaded again', async () => {
  const other = { id: '5', name: '银行', value: '' }
  post.mockResolvedValue({ code: 200, data: { items: [stored, other] } })
  const lists = useOptionalsStore()
  await lists.getData()
  const shown = computed(() => lists.data['custom银行']!.name)
  expect(shown.value).toBe('银行')
  await lists.renameGroup({ groupId: 'custom银行', groupName: '券商' })
  expect(shown.value).toBe('券商')
  await lists.getData()
  post.mockResolvedValue({ code: 200, data: '6' })
  expect(await lists.addGroup({ groupName: '银行' })).toBe('custom银行#2')
})

let lastId = 100

/**
 * A service that keeps what it is told. What it is asked for is read at once, and answered after `hold.until`; `odd`
 * holds answers that come in place of its own.
 */
function serve(...items: { id: string; name: string; value?: string | null }[]) {
  const hold = { until: Promise.resolve() as Promise<unknown> }
  const odd: unknown[] = []
  function answer(type: number, { id, name, value }: Partial<(typeof items)[0]>) {
    const index = items.findIndex((each) => each.id === id)
    if (type === 2) items.splice(index, 1)
    if (type === 3) items[index]!.value = value
    if (type === 4) items.push({ id: `${++lastId}`, name: name!, value })
    return { code: 200, data: type === 1 ? structuredClone({ items }) : `${lastId}` }
  }
  post.mockImplementation(async (_, { type, ...fields }) => {
    const own = answer(type, fields)
    const sent = odd.length ? odd.shift() : own
    if (type === 1) await hold.until
    return sent
  })
  return { items, hold, odd }
}

const add = (id: string, groupId?: string) =>
  useOptionalsStore().addStock({ items: [security(id)], groupId })

test('a load that is on its way undoes no change', async () => {
  vi.useFakeTimers()
  const { items, hold } = serve({ ...stored, value: encodeIds(['1']) })
  const lists = useOptionalsStore()
  await lists.getData()
  hold.until = new Promise((resolve) => setTimeout(resolve, 500))
  const busy = Promise.all([lists.getData(), add('2')])
  await vi.advanceTimersByTimeAsync(500)
  vi.useRealTimers()
  await busy
  await add('4')
  expect(decodeIds(items[0]!.value)).toEqual(['1', '2', '4'])
})

test('a new user whose first load failed gets the default list before any other', async () => {
  const { items } = serve()
  post.mockRejectedValueOnce(new Error('lost'))
  const lists = useOptionalsStore()
  await lists.getData()
  await lists.addGroup({ groupName: '银行' })
  expect(items.map(({ name }) => name)).toEqual(['自选股', '银行'])
})

test('a bad list takes no other away, loses nothing, and is looked up again', async () => {
  vi.useFakeTimers()
  const bad = { id: '5', name: '银行', value: encodeIds(['8']) }
  serve({ ...stored }, bad, { id: '6', name: '空', value: null })
  failing.add('8')
  const lists = useOptionalsStore()
  const lengths = () => Object.values(lists.data).map(({ items }) => items.length)
  expect(await lists.getData()).toBe(false)
  expect(lengths()).toEqual([3, 0, 0])
  await add('9', 'custom银行')
  expect(decodeIds(bad.value)).toEqual(['8', '9'])

  failing.clear()
  await vi.advanceTimersByTimeAsync(2_000)
  vi.useRealTimers()
  expect(lengths()).toEqual([3, 2, 0])
})

const oddLists = [
  null,
  {},
  { code: 200 },
  ...[null, [], {}, 'busy', { items: null }, { items: [] }, { items: [null] }].map((data) => ({
    code: 200,
    data,
  })),
  ...[undefined, null, '', 'busy', 5, {}].map((value) => ({
    code: 200,
    data: { items: [{ ...stored, value }] },
  })),
  { code: 200, data: { items: [{ id: stored.id, value: stored.value }] } },
]

test.each(oddLists)('one answer such as %j costs no watch list', async (answer) => {
  vi.useFakeTimers()
  const { items, odd } = serve({ ...stored })
  odd.push(answer)
  const lists = useOptionalsStore()
  void lists.getData()
  await vi.advanceTimersByTimeAsync(2_000)
  vi.useRealTimers()
  expect(lists.data.default!.items).toHaveLength(3)
  await add('5')
  expect(items).toEqual([{ ...stored, value: encodeIds(['1', '2', '3', '4', '5']) }])
})

test('an emptied default list is filled again; one that cannot be read is left as it is', async () => {
  const { items } = serve(
    { id: '1', name: '自选股', value: '' },
    { id: '2', name: '银行', value: 'busy' },
  )
  await useOptionalsStore().getData()
  expect(decodeIds(items[0]!.value)).toHaveLength(5)
  await expect(add('5', 'custom银行')).rejects.toThrow('left as it is')
  expect(items[1]!.value).toBe('busy')
})

test('a write whose answer is odd is not made twice', async () => {
  const { items, odd } = serve({ ...stored })
  const lists = useOptionalsStore()
  await lists.getData()
  odd.push({})
  const groupId = await lists.addGroup({ groupName: '银行' })
  await add('5', groupId)
  expect(items.map(({ name }) => name)).toEqual(['自选股', '银行'])
  odd.push(null)
  await lists.deleteGroup({ items: [groupId] })
  expect([items.length, Object.keys(lists.data)]).toEqual([1, ['default']])
})
