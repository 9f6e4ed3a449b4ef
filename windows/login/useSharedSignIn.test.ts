// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'

const held = vi.fn()
vi.mock('@/app_shell/zuf', () => ({ zuf: { api: { user: { userInfo: async () => held() } } } }))

const { useSharedSignIn } = await import('./useSharedSignIn')

const me = { userInfo: { userId: '7' } }

it.each([
  ['the held user', { userId: '7' }, me, 1],
  ['somebody else', { userId: '8' }, me, 0],
  ['anybody while nobody is held', { userId: '7' }, null, 0],
  ['nobody', null, me, 0],
])('signs in %s: %j', async (_, named, result, entered) => {
  held.mockReturnValue(result && JSON.stringify(result))
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: {} }],
  })
  await router.push({ path: '/', query: { autoLogin: 'true', userInfo: JSON.stringify(named) } })
  const enter = vi.fn(async () => undefined)
  let isResuming!: ReturnType<typeof useSharedSignIn>
  const setup = () => ((isResuming = useSharedSignIn(enter)), () => null)
  mount({ setup }, { global: { plugins: [router] } })
  expect(isResuming.value).toBe(true)
  await flushPromises()
  expect([isResuming.value, enter.mock.calls.length]).toEqual([false, entered])
})
