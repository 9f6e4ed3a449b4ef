// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'

/**
 * Hoisted because the mock factory below uses it. The edited mark is a tab's id, true for the tab
 * in view, or undefined.
 */
const zuf = vi.hoisted(() => ({
  __tabEditing: undefined as string | boolean | undefined,
  channel: { publish: vi.fn() },
  api: { sa: { track: vi.fn() }, logger: { log: () => undefined } },
}))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf(zuf) }))

const { tabList } = await import('../mainTabs')
const { closeAllTabs, closeOtherTabs, closeTab } = await import('./closeTab')

const ids = () => tabList.tabConfig.names.map(({ id }) => id)

beforeEach(() => {
  zuf.__tabEditing = undefined
  vi.clearAllMocks()
  // The list is one object for the whole module, so tabs would carry over from test to test.
  tabList.clear()
  for (const id of ['home', 'a', 'b', 'c'])
    tabList.add({ id, name: id, code: id, url: `http://${id}/`, menu_open_time: '' })
})

it('leaves it to a page in which the user writes whether its tab may go', async () => {
  // Has to return a promise, as closeTab chains a catch to the call.
  const executeJavaScript = vi.fn(async () => undefined)
  const page = document.createElement('zuf-webview')
  page.dataset.tabId = 'a'
  document.body.append(Object.assign(page, { executeJavaScript }))

  zuf.__tabEditing = 'a'
  expect(closeTab('a')).toBe(false)
  // Asking the page also brings its tab to the front, which makes 'a' the tab that true refers to
  // below.
  expect(tabList.selectedId.value).toBe('a')
  expect(executeJavaScript).toHaveBeenCalledOnce()
  // Somebody writes in the page in view, which is this one.
  zuf.__tabEditing = true
  // The first call is refused because 'a' is in view and edited, 'b' goes because it is not in
  // view, and force skips the question for 'a'.
  expect([closeTab('a'), closeTab('b'), closeTab('a', { force: true })]).toEqual([
    false,
    true,
    true,
  ])
  expect(ids()).toEqual(['home', 'c'])
})

it('has the user asked about a view that keeps unsaved changes', () => {
  // Only the code counts here: the tab is not marked as edited.
  tabList.change('a', { code: '10403' })
  expect(closeTab('a')).toBe(false)
  expect(zuf.channel.publish).toHaveBeenCalledExactlyOnceWith(
    'vyr/main/tab/delete',
    expect.objectContaining({ codes: ['10403'], id: 'a' }),
  )
  expect(closeTab('a', { force: true })).toBe(true)
})

it('keeps the first tab, and the chosen one', () => {
  // 'home' is skipped by position and 'b' by its id, so 'a' and 'c' go. Without an id, 'b' goes
  // too.
  closeOtherTabs('b')
  expect(ids()).toEqual(['home', 'b'])
  closeAllTabs()
  expect(ids()).toEqual(['home'])
})
