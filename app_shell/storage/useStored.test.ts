/*
 * Checks that `useStored` gives a screen its stored value, or the default where that does not fit,
 * from the page's, the user's or the application's store. Three maps replace those stores: tests
 * fill them beforehand or look into them afterwards. The page's map answers at once, while the
 * other two answer through promises, so their tests wait before they compare.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useStored, type Stored } from './useStored'

/**
 * Hoisted along with the mocks, since `useStored` is imported statically and its mocked modules
 * may be built before ordinary constants of this file exist.
 */
const { ofPage, ofUser, ofApplication } = vi.hoisted(() => ({
  ofPage: new Map<string, unknown>(),
  ofUser: new Map<string, string>(),
  ofApplication: new Map<string, string>(),
}))
vi.mock('./pageStorage', () => ({ storage: ofPage }))
vi.mock('./userStorage', () => ({ openUserStorage: async () => ofUser }))
vi.mock('../zuf', () => {
  const get = async (name: string) => ofApplication.get(name)
  const set = async (name: string, text: string) => void ofApplication.set(name, text)
  return { zuf: fakeZuf({ api: { storage: { get, set } } }) }
})
vi.mock('../utils/log', () => ({ log: () => {} }))

beforeEach(() => [ofPage, ofUser, ofApplication].forEach((store) => store.clear()))

/**
 * Until `isRead` turns true the value may still be the default, so comparing earlier could pass or
 * fail for the wrong reason.
 */
async function whenRead<T>(stored: Stored<T>) {
  await vi.waitUntil(() => stored.isRead.value, { interval: 1 })
  return stored.value
}

const usual = { kline: ['buy', 'sell'], tick: ['buy', 'sell'] }

it.each([
  ['nothing', undefined, usual],
  ['a damaged text', '{"kline', usual],
  ['another kind of value', '[1]', usual],
  ['null', 'null', usual],
  ['a record that lacks a member', '{"kline":["buy"]}', { ...usual, kline: ['buy'] }],
  ['a member of another kind', '{"kline":3,"tick":["sell"]}', { ...usual, tick: ['sell'] }],
])('fills in the default for %s', async (_, text, expected) => {
  if (text) ofUser.set('lines', text)
  expect(await whenRead(useStored('lines', usual, { per: 'user' }))).toEqual(expected)
})

// The default's `buy` must not come back either: a stored list replaces the default list instead
// of being merged with it.
it('passes over what is no record in a list of records', async () => {
  ofUser.set('series', '[null,{"id":"sell"},5]')
  const series = useStored('series', [{ id: 'buy' }], { per: 'user' })
  expect(await whenRead(series)).toEqual([{ id: 'sell' }])
})

it.each(['page', 'user', 'application'] as const)(
  'gives the next screen what was chosen, per %s',
  async (per) => {
    // Each pair has its trap: '12' must stay a text although it looks like a number, `false` must
    // not count as missing, and the shorter list must not be filled up from the default.
    for (const [fallback, chosen] of [
      ['deal', '12'],
      [true, false],
      [[1, 2], [2]],
    ]) {
      useStored<unknown>('choice', fallback, { per }).value = chosen
      // The write may still be under way, so each attempt opens the value afresh, as another
      // screen would, until the choice arrives.
      await vi.waitFor(async () =>
        expect(await whenRead(useStored('choice', fallback, { per }))).toEqual(chosen),
      )
    }
  },
)

it('keeps a choice that was made before the stored one had come', async () => {
  ofUser.set('tab', 'old')
  const tab = useStored('tab', 'first', { per: 'user' })
  tab.value = 'new'
  // Once the store holds the new text, the late arrival of `old` must not have replaced the choice
  // on the screen.
  await vi.waitUntil(() => ofUser.get('tab') === 'new')
  expect(tab.value).toBe('new')
})

it('follows its name, and never shows the value of the name before', async () => {
  ofUser.set('a', '1').set('b', '2')
  const name = ref('a')
  const count = useStored(name, 0, { per: 'user' })
  expect(await whenRead(count)).toBe(1)
  name.value = 'b'
  // Compared without waiting: right after the name changes, neither the 1 of `a` nor the 2 of `b`
  // may show, only the default.
  expect(count.value).toBe(0)
  expect(await whenRead(count)).toBe(2)
})

it('turns down what the screen no longer offers', () => {
  ofPage.set('tab', 'gone')
  expect(useStored('tab', 'first', { accepts: (tab) => tab !== 'gone' }).value).toBe('first')
})

it.each([
  ['a text', '{"name":"Treasury"}', 'Treasury'],
  ['a record', { name: 'Treasury' }, 'Treasury'],
  ['a damaged text', '{"name', 'first'],
])('finds a record of the page that is kept as a text in %s', (_, held, name) => {
  ofPage.set('curve', held)
  expect(useStored('curve', { name: 'first' }, { isText: true }).value).toEqual({ name })
})

it('keeps a record of the page as a text where that is wanted', () => {
  useStored('curve', { name: 'first' }, { isText: true }).value = { name: 'Treasury' }
  expect(ofPage.get('curve')).toBe('{"name":"Treasury"}')
})
