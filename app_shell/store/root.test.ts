/*
 * Runs the root store and the writes of the settings against two in-memory records, `main` for the
 * platform's storage and `user` for that of the signed-in user. Reads and writes take effect a
 * millisecond late, so saves that did not wait for one another would overlap. Each test starts
 * with an empty `user` and a new Pinia, while `main` and `published` last for the whole file; the
 * network test therefore needs its announcement to be the first one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { MainSite } from '@/contract/servers'

const slowly = async <T>(answer: () => T) => {
  await new Promise((resolve) => setTimeout(resolve, 1))
  return answer()
}

const main: Record<string, string> = {}
let user: Record<string, string> = {}
const published: [topic: string, network: string | undefined][] = []
const storeIn = (values: Record<string, string>) => ({
  get: (key: string) => slowly(() => values[key]),
  set: (key: string, value: string) => slowly(() => void (values[key] = value)),
})
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      storage: storeIn(main),
      session: { getUser: async (answer: (user: object) => void) => answer({ userId: 7 }) },
      fs: { createStorageTo: async (sign: string) => (sign === '7' ? storeIn(user) : null) },
      platform: {
        setThemeInfo: async () => undefined,
        // Notes what the main storage holds at the moment of publishing; `undefined` would mean
        // that the announcement came before the write.
        publish: async (topic: string) => void published.push([topic, main['system.network']]),
      },
      tool: { protect: async (text: string) => `protected:${text.length}` },
    },
  }),
}))
vi.mock('../storage/pageStorage', () => ({ storage: { keep: () => {} } }))

/**
 * Imported only here, because the `zuf` factory calls `storeIn(main)`, and a static import would
 * run it before either constant has a value.
 */
const { useRootStore } = await import('./root')
const { saveSettingPart } = await import('./settings')

const record = () => JSON.parse(user['system.setting'] ?? '{}') as Record<string, unknown>

beforeEach(() => {
  user = {}
  setActivePinia(createPinia())
})

it('takes whole members of the user’s record and keeps the others', async () => {
  user['system.setting'] = JSON.stringify({
    appearance: { fontLevel: 3, riseColor: 'green' },
    theme: '',
  })
  const store = useRootStore()
  await store.initSettingState()
  expect(store.appearance).toEqual({ fontLevel: 3, riseColor: 'green' })
  // Without a stored zoom the ratio falls back to 1, and the empty theme does not replace `white`.
  expect([store.theme, store.zoomRatio, store.basic.language]).toEqual(['white', 1, 'zh'])
})

it('takes members of a wrong form for ones that were not chosen', async () => {
  const business = { social: 'symbol', symbol: {}, position: 'above' }
  const appearance = { fontLevel: '4', riseColor: 'green' }
  user['system.setting'] = JSON.stringify({ appearance, business, basic: 7, theme: [] })
  const store = useRootStore()
  // A shallow copy is enough, since `initSettingState` replaces whole members and does not change
  // the old objects.
  const usual = { ...store.$state }
  await store.initSettingState()
  expect(store.appearance).toEqual({ fontLevel: 2, riseColor: 'green' })
  const { social, symbol } = usual.business
  expect(store.business).toEqual({ social, symbol, position: 'above' })
  expect([store.basic, store.theme]).toEqual([usual.basic, 'white'])
})

it('keeps every one of several quick changes', async () => {
  user['system.setting'] = JSON.stringify({ theme: 'blue' })
  const store = useRootStore()
  store.setBasic({ ...store.basic, recoveryTabs: true })
  store.setBusiness({ ...store.business, position: 'above' })
  // Neither save is awaited above. If both read `{ theme }` before either wrote, the later write
  // would drop `basic`; in turn, the second starts from `{ theme, basic }`.
  await vi.waitFor(() => expect(Object.keys(record())).toEqual(['theme', 'basic', 'business']))
  expect(record()).toMatchObject({ basic: { recoveryTabs: true }, business: { position: 'above' } })
})

it('leaves a damaged record as it is, and the settings too', async () => {
  user['system.setting'] = '{"theme":"blu'
  const store = useRootStore()
  await expect(store.initSettingState()).rejects.toThrow(SyntaxError)
  await expect(saveSettingPart('theme', 'blue')).rejects.toThrow(SyntaxError)
  // Parsing throws before anything is assigned or written, so both sides keep their old values.
  expect([store.theme, user['system.setting']]).toEqual(['white', '{"theme":"blu'])
})

it('announces a network choice once it is stored, and stores no password in clear text', async () => {
  const proxy = { type: 'http', server: 'proxy', port: '80', username: 'me', password: 'secret' }
  const mainSite = { '@Id': '4' } as MainSite
  await useRootStore().setNetwork({ mainSite, proxy })
  const [[topic, network] = []] = published
  expect(topic).toBe('networkChanged')
  // `secret` has six characters, hence `protected:6`. Only the stored copy carries that text.
  expect(JSON.parse(network!)).toEqual({
    mainSite,
    proxy: { ...proxy, password: 'protected:6' },
  })
  expect(useRootStore().proxy.password).toBe('secret')
})
