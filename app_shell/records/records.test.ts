/*
 * Checks the watch-list store against an in-memory service, with the code table and the clock
 * replaced. A test seeds the service through `start`, changes lists through the store, and then
 * compares two views: `idsOf` reads what is stored, `shownIds` what the page shows. The two may
 * differ, since the code table can fail to find a stored id. Timers move on only where a test
 * advances them, so a change that has to wait is started first and awaited after the clock has
 * moved.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type * as fake from './fakeService'
import { decodeIds, encodeIds } from './idList'

test('ids travel as they are stored by every client', () => {
  expect(encodeIds(['264172', '1'])).toBe(btoa('264172,1'))
  // The first id is the largest signed 64-bit integer. A JavaScript number would round it, so ids
  // have to stay text all the way.
  expect(decodeIds(encodeIds(['9223372036854775807', '1']))).toEqual(['9223372036854775807', '1'])
  expect(decodeIds('')).toEqual([])
})

const security = (secuid: string) => ({
  secuid,
  prod_code: `code ${secuid}`,
  finance_mic: 'XSHG',
  hscode: `code ${secuid}.XSHG`,
})

/** When the code table answers. */
let answered = Promise.resolve()
/** Ids whose look-up fails. */
const failing = new Set<string>()

vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      logger: { log: async () => undefined },
      individual: { updateOptional: async () => undefined },
      fin: {
        plate: {
          // The code table has forgotten the security 3.
          async getSecurityBySecuid(ids: string[]) {
            if (ids.some((id) => failing.has(id))) throw new Error('no answer')
            // For 1, 2, 3, 4 the answer is 4, 2, 1. Code that paired ids with answers by position
            // would fail here.
            return ids
              .filter((id) => id !== '3')
              .map(security)
              .toReversed()
          },
          async getSecurityByHsCode(keys: string[]) {
            await answered
            // The digits in the key choose the security, so "code 17.OF" finds 17. It comes back
            // with another `finance_mic` than the one asked for, which lets a test tell the
            // table's entry from what the caller passed in.
            return keys.flatMap((key) => {
              const [id] = /\d+/.exec(key) ?? []
              return key.includes('unknown') ? [] : { ...security(id!), finance_mic: 'QPLRVT' }
            })
          },
        },
      },
    },
  }),
}))
vi.mock('../embedded/pages', () => ({ optionalEventToHomePage: () => undefined }))
vi.mock('./request', async (actual) => ({
  ...(await actual<object>()),
  // Imported at the time of the call, because `vi.resetModules` gives each test a new service; a
  // module bound once would go on writing to an earlier one.
  send: async (...given: Parameters<typeof fake.send>) =>
    (await import('./fakeService')).send(...given),
}))

let service: typeof fake.service
let useOptionalsStore: typeof import('../store/optionals').useOptionalsStore

/**
 * The id is 2^53 + 1, which a number cannot hold exactly.
 */
const stored = { id: '9007199254740993', name: '自选股', value: encodeIds(['1', '2', '3', '4']) }

/** The service has these watch lists, and the page has loaded them. */
async function start(...lists: fake.AnyRecord[]) {
  // The service and the test share this array. Assigning to `lists[0].value` therefore acts like
  // another terminal of the same user, and what the store adds appears in `lists`.
  service.records['10003'] = lists
  const store = useOptionalsStore()
  await store.getData()
  return { store, lists }
}

const idsOf = (index = 0) => decodeIds(service.records['10003']![index]!.value)
const shownIds = (key = 'default') =>
  useOptionalsStore().data[key]?.items.map(({ secuid }) => secuid)

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] })
})
// Each test has a service and a page of its own.
beforeEach(async () => {
  // The imports have to follow the reset: the store reaches its service through the mock, and that
  // must be the same module instance whose `service` the test holds.
  vi.resetModules()
  ;({ service } = await import('./fakeService'))
  ;({ useOptionalsStore } = await import('../store/optionals'))
  setActivePinia(createPinia())
})

/** Lets a change wait until it is believed that something is missing. */
const inTime = async <T>(change: Promise<T>) => {
  await vi.advanceTimersByTimeAsync(10_000)
  return change
}

test('a new user sees the default list at once; the service gets it once it surely has none', async () => {
  const { store, lists } = await start()
  expect([shownIds()!.length, lists]).toEqual([5, []])
  // Not awaited yet, as both changes wait for the same ten seconds. The default list is stored
  // ahead of the group although the group was asked for first; its five shares and the new one
  // make six.
  const added = store.addGroup({ groupName: '银行' })
  await inTime(store.addStock({ items: [security('5')] }))
  await added
  expect(lists.map(({ name }) => name)).toEqual(['自选股', '银行'])
  expect(idsOf()).toHaveLength(6)
  expect(Object.keys(store.data)).toEqual(['default', 'custom银行'])
})

test('a reordered list keeps the security that a look-up missed', async () => {
  const { store } = await start({ ...stored })
  expect(shownIds()).toEqual(['1', '2', '4'])
  // Written from what is shown, the list would become 4, 1, 2 and lose 3. The move has to be
  // applied to the stored 1, 2, 3, 4.
  await inTime(store.moveTop({ items: [security('4')] }))
  expect(idsOf()).toEqual(['4', '1', '2', '3'])
})

test('a change is made to the list as it is now, not as it is shown', async () => {
  const { store, lists } = await start({ ...stored })
  lists[0]!.value = encodeIds(['9', '2', '1', '4', '8'])
  // The page still shows 1, 2, 4, so its index 0 is the share 1. In the service's list 4 already
  // stands directly behind 1, and nothing moves.
  await store.moveStock({ items: [security('4')], targetIndex: 0 })
  expect(idsOf()).toEqual(['9', '2', '1', '4', '8'])
  lists[0]!.value = encodeIds(['9', '2', '1', '4', '8', '7'])
  await store.removeStock({ items: [security('2')] })
  await store.addStock({ items: [security('5')] })
  lists[0]!.value = encodeIds([...idsOf(), '6'])
  await store.moveBottom({ items: [security('9')] })
  // Without 2 the list is 9, 1, 4, 8, 7; then 5 is added, 6 comes from the other terminal, and 9
  // goes to the end.
  expect(idsOf()).toEqual(['1', '4', '8', '7', '5', '6', '9'])
  expect(shownIds()).toEqual(idsOf())
})

test('a list that cannot be loaded is loaded later; a refused change changes nothing', async () => {
  service.isDown = true
  const { store } = await start({ ...stored })
  await expect(store.addStock({ items: [security('5')] })).rejects.toThrow('no watch list')
  service.isDown = false
  // No load is asked for here: the failed one has to be repeated by the store itself.
  await vi.advanceTimersByTimeAsync(5_000)
  expect(store.isLoaded).toBe(true)
  service.refuses = (operation) => operation === 'update'
  await expect(store.removeStock({ items: [security('1')] })).rejects.toThrow()
  expect(shownIds()).toHaveLength(3)
})

test('what a board adds is kept as the code table lists it, each once', async () => {
  const { store } = await start({ ...stored })
  const fund = { prod_code: 'code 17', finance_mic: 'OF', last_px: 1.5 }
  await store.addStock({ items: [fund] })
  // The kept entry has another `finance_mic` than `fund`, so a duplicate is only recognised once
  // the passed item has been looked up. The removal below depends on the same step.
  await store.addStock({ items: [fund] })
  expect(idsOf()).toEqual(['1', '2', '3', '4', '17'])
  expect(store.data.default!.items.at(-1)).toEqual({ ...security('17'), finance_mic: 'QPLRVT' })

  const unknown = { prod_code: 'unknown', finance_mic: 'XSHG' }
  await expect(store.addStock({ items: [unknown] })).rejects.toThrow('unknown.XSHG')
  await store.removeStock({ items: [fund] })
  expect(idsOf()).toEqual(['1', '2', '3', '4'])
})

test('a share that is still looked up is not saved yet, and is added to what is stored afterwards', async () => {
  const { store, lists } = await start({ ...stored })
  let answer = () => {}
  answered = new Promise((resolve) => (answer = resolve))
  const added = store.addStock({ items: [{ prod_code: 'code 6', finance_mic: 'OF' }] })
  await vi.advanceTimersByTimeAsync(2_000)
  // Imported after the reset, so that this is the counter the store's own modules use. An import
  // at the top of the file would give another instance, which stays at 0.
  const { unsavedChanges } = await import('./recordsOf')
  expect(unsavedChanges.value).toBe(1)
  lists[0]!.value = encodeIds(['1', '9'])
  answer()
  await added
  expect([idsOf(), unsavedChanges.value]).toEqual([['1', '9', '6'], 0])
})

test('a list keeps its key under its new name, and a new one of its old name gets another', async () => {
  const { store } = await start({ ...stored }, { id: '5', name: '银行', value: encodeIds(['1']) })
  await store.renameGroup({ groupId: 'custom银行', groupName: '券商' })
  expect(store.data['custom银行']!.name).toBe('券商')
  // The key `custom银行` still belongs to the renamed list, so the new list gets a suffix instead of
  // replacing that entry.
  expect(await store.addGroup({ groupName: '银行' })).toBe('custom银行#2')
  await store.moveGroup({ items: ['default', 'custom银行#2', 'custom银行'] })
  expect(Object.keys(store.data)).toEqual(['default', 'custom银行#2', 'custom银行'])
  await store.deleteGroup({ items: ['custom银行', 'custom银行#2'] })
  expect([service.records['10003']!.length, Object.keys(store.data)]).toEqual([1, ['default']])
})

test('an emptied default list shows five shares, which are written with the next change', async () => {
  const { store } = await start({ id: '1', name: '自选股', value: '' })
  expect(shownIds()).toHaveLength(5)
  // Showing the five shares must not write them, however long the page stays open. The removal
  // then stores them without the removed one: 5 - 1 = 4.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(idsOf()).toEqual([])
  await store.removeStock({ items: [security('1')] })
  expect(idsOf()).toHaveLength(4)
})

test.each([
  ['its shares', encodeIds(['1', '2'])],
  ['the five that it begins with', ''],
])('a default list that has lost %s stays empty until the next start', async (_, value) => {
  const { store } = await start({ ...stored, value })
  // The answer is lost, and an empty list is believed later still.
  service.onAnswer = (operation) => {
    // Reads go through as usual. Only the first write loses its answer, since the handler takes
    // itself away before it throws.
    if (operation === 'get') return
    service.onAnswer = () => undefined
    throw new Error('lost')
  }
  const emptied = store.removeStock({ items: store.data.default!.items })
  await vi.advanceTimersByTimeAsync(30_000)
  await emptied
  expect([idsOf(), shownIds()]).toEqual([[], []])
  // The list is now just 5. Had the five first shares come back for the empty list, there would be
  // more.
  await store.addStock({ items: [security('5')] })
  expect([idsOf(), shownIds()]).toEqual([['5'], ['5']])
})

test('lists stand as their user has placed them, the default one first', async () => {
  const list = (name: string, sort?: number) => ({ id: name, name, value: encodeIds(['1']), sort })
  const { store } = await start(list('c'), list('a', 1), list('自选股', 3), list('b', 2))
  const names = () => Object.values(store.data).map(({ name }) => name)
  // The default list comes first in spite of its `sort` of 3, and c, which has no `sort`, goes
  // last.
  expect(names()).toEqual(['自选股', 'a', 'b', 'c'])
  await store.moveGroup({ items: ['default', 'customc', 'customb', 'customa'] })
  expect(names()).toEqual(['自选股', 'c', 'b', 'a'])
})

test('a bad list takes no other away, loses nothing, and is looked up again', async () => {
  failing.add('80')
  const { store } = await start(
    { ...stored, id: '1' },
    { id: '5', name: '银行', value: encodeIds(['80']) },
    { id: '6', name: '坏', value: 'busy' },
  )
  expect(store.isWhole).toBe(false)
  expect(Object.values(store.data).map(({ items }) => items.length)).toEqual([3, 0, 0])
  await inTime(store.addStock({ items: [security('9')], groupId: 'custom银行' }))
  // 80 could not be looked up and the list is shown empty, yet the change keeps it, because it
  // works on stored ids. The list that cannot be decoded refuses the change instead of being
  // overwritten.
  expect(idsOf(1)).toEqual(['80', '9'])
  const unreadable = store.addStock({ items: [security('9')], groupId: 'custom坏' })
  await expect(unreadable).rejects.toThrow('cannot be read')
  failing.clear()
  await vi.advanceTimersByTimeAsync(300_000)
  expect([store.isWhole, shownIds('custom银行')]).toEqual([true, ['80', '9']])
})

test.each(['busy', { items: 'busy' }, { items: [null] }])(
  'an answer such as %j is a failure, and costs no list',
  async (answer) => {
    const { store } = await start({ ...stored })
    service.onAnswer = (operation) => (operation === 'get' ? answer : undefined)
    expect(await store.getData()).toBe(false)
    // The clock does not move here: a malformed answer fails the change at once, whereas a list
    // that is merely missing is waited for.
    await expect(store.addStock({ items: [security('5')] })).rejects.toThrow('no list')
    expect([idsOf().length, shownIds()!.length]).toEqual([4, 3])
  },
)

test.each([null, {}, { items: null }])(
  'whoever has stored nothing may be answered %j, and gets a first list',
  async (answer) => {
    // The odd answer is given only while nothing is stored. After the first write `undefined` lets
    // the real records through, so the new list can be found again.
    service.onAnswer = (operation) =>
      operation === 'get' && !service.records['10003']!.length ? answer : undefined
    const { store, lists } = await start()
    expect([store.isWhole, shownIds()!.length, lists.length]).toEqual([true, 5, 0])
    await inTime(store.addStock({ items: [security('5')] }))
    expect(idsOf()).toHaveLength(6)
  },
)
