// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { LoginResult } from '@/contract/account'

/** What the main process answers; every other call answers nothing. */
let answers: Record<string, unknown>
const call = vi.fn(async (name: string, values: unknown[]) => {
  const answer = answers[name]
  return typeof answer === 'function' ? (answer(...values) as unknown) : answer
})
const service = (name: string) =>
  new Proxy(
    {},
    {
      get:
        (_, member) =>
        (...values: unknown[]) =>
          call(`${name}.${String(member)}`, values),
    },
  )
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    id: 1,
    api: new Proxy({ os: { getSystemInfo: () => ({ platform: 'linux' }) } } as object, {
      get: (known, name) => Reflect.get(known, name) ?? service(String(name)),
    }),
  }),
}))
vi.mock('@/app_shell/storage/userStorage', () => ({ openUserStorage: async () => null }))
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage: { get: () => [], set: () => {} } }))

const { useRoadToMain } = await import('./useRoadToMain')

const result = { userInfo: { userId: '7', loginName: 'me' } } as LoginResult
const credentials = { loginName: 'me', password: 'pw' }

async function start(address = '/') {
  const view = { template: '<i />' }
  const routes = ['/', '/main'].map((path) => ({ path, component: view }))
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push(address)
  let road!: ReturnType<typeof useRoadToMain>
  const setup = () => ((road = useRoadToMain(false)), () => null)
  mount({ setup }, { global: { plugins: [router, createPinia()] } })
  return { road, path: () => router.currentRoute.value.path }
}

const called = (name: string) => call.mock.calls.filter(([each]) => each === name)

const noUpdate = ({ onUpdateNotAvailable }: { onUpdateNotAvailable: (reason: string) => void }) =>
  onUpdateNotAvailable('do not support')

beforeEach(() => {
  answers = { 'updater.check': noUpdate }
  call.mockClear()
})

it('waits for nothing that only counts', async () => {
  answers['user.getUserBehaviorInfo'] = new Promise(() => {})
  const { road, path } = await start()
  await road.enter({ code: 200, result })
  expect(path()).toBe('/main')
})

it('goes on with the tokens of a code once the information is complete', async () => {
  const { road, path } = await start()
  await road.enter({ code: 50011, result, isByCode: true })
  expect([road.firstStep.value, path()]).toEqual(['fillInfo', '/'])
  expect(await road.informationCompleted()).toBe('')
  await flushPromises()
  expect([road.firstStep.value, path()]).toEqual([undefined, '/main'])
  expect(called('user.userLogin')).toEqual([])
})

it('says why the renewed sign-in was refused', async () => {
  answers['user.userLogin'] = { status: 50001, message: '账号已停用' }
  const { road, path } = await start()
  await road.enter({ code: 50011, result, credentials })
  expect(await road.informationCompleted()).toBe('账号已停用')
  expect(called('user.userLogin')).toEqual([['user.userLogin', [credentials]]])
  expect([road.firstStep.value, path()]).toEqual(['fillInfo', '/'])
})

it.each([
  ['http://elsewhere.example/', undefined, '/main'],
  ['javascript:alert(1)', undefined, '/main'],
  ['http://[', undefined, '/main'],
  ['100%', undefined, '/main'],
  ['/report.html', `${location.origin}/report.html`, '/'],
])('follows %s only inside the application', async (address, opened, end) => {
  const assign = vi.spyOn(location, 'assign').mockReturnValue()
  const { road, path } = await start(`/?redirectUrl=${encodeURIComponent(address)}`)
  await road.enter({ code: 200, result })
  expect([assign.mock.calls[0]?.[0], path()]).toEqual([opened, end])
})
