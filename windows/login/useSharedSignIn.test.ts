// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'

/**
 * The text that the main process holds for its user; null stands for nobody.
 */
const held = vi.fn()
/**
 * What the check behind "late" finds.
 */
const restored = vi.fn()
vi.mock('@/app_shell/zuf', () => {
  const user = { userInfo: async () => held(), checkAndRestoreAuthState: async () => restored() }
  return { zuf: fakeZuf({ api: { user, session: { userLogin: async () => undefined } } }) }
})

const { useSharedSignIn } = await import('./useSharedSignIn')

const me = { userInfo: { userId: '7' } }

async function openWith(query: Record<string, string>) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: {} }],
  })
  // Has to be done before mounting: the composable reads the query once, during setup.
  await router.push({ path: '/', query })
  const enter = vi.fn(async () => undefined)
  let isResuming!: ReturnType<typeof useSharedSignIn>
  const setup = () => ((isResuming = useSharedSignIn(enter)), () => null)
  mount({ setup }, { global: { plugins: [router] } })
  // True straight after setup, before any answer has come, and false again once the work has
  // ended, whether or not `enter` was called.
  expect(isResuming.value).toBe(true)
  await flushPromises()
  return [isResuming.value, enter.mock.calls.length]
}

// Entering takes equal user ids on both sides: "7" against "8", or against nobody, enters nothing.
it.each([
  ['the held user', { userId: '7' }, me, 1],
  ['somebody else', { userId: '8' }, me, 0],
  ['anybody while nobody is held', { userId: '7' }, null, 0],
  ['nobody', null, me, 0],
])('signs in %s: %j', async (_, named, result, entered) => {
  // Null is passed on as it is, not as the text "null".
  held.mockReturnValue(result && JSON.stringify(result))
  // A named null becomes the text "null" and is parsed back to null, so its id is undefined and
  // cannot equal "7".
  const query = { autoLogin: 'true', userInfo: JSON.stringify(named) }
  expect(await openWith(query)).toEqual([false, entered])
})

it.each([
  ['a user', { data: me }, 1],
  ['nobody', null, 0],
])('waits for a check that is late and finds %s', async (_, found, entered) => {
  vi.spyOn(console, 'log').mockReturnValue()
  // The same user is held in both cases, so the count depends on what the late check finds.
  held.mockReturnValue(JSON.stringify(me))
  restored.mockReturnValue(found)
  expect(await openWith({ autoLogin: 'late' })).toEqual([false, entered])
})
