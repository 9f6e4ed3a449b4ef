// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import ChatWindow from './ChatWindow.vue'

/**
 * Hoisted, because the factory below is moved above the ordinary constants of this module and
 * needs the map.
 */
const handlers = vi.hoisted(() => new Map<string, (request: object) => void>())
vi.mock('@/app_shell/zuf', () => {
  // The set method of a map takes a topic and a handler just as subscribe does, so each
  // subscription is filed where the test can call it.
  const subscribe = handlers.set.bind(handlers)
  return { zuf: fakeZuf({ api: { platform: { subscribe, getWindowById: async () => null } } }) }
})
vi.mock('../main/embedded/openInTab', () => ({ openInTab: () => {} }))

const chat = 'http://server.example/chat?token='

it.each([
  ['keeps', 'its address', { url: `${chat}1` }],
  ['keeps', 'its address with a newer token', { url: `${chat}2` }],
  ['keeps', 'its name', { url: `${chat}2&late`, page: 'chat' }],
  ['loses', 'another address', { url: `${chat}1&room=2` }],
])('%s what is typed when it is opened by %s', async (fate, _by, request) => {
  const AuxiliaryWindow = { template: '<div><slot /></div>' }
  const EmbeddedPage = { template: '<textarea />' }
  const chatWindow = mount(ChatWindow, { global: { stubs: { AuxiliaryWindow, EmbeddedPage } } })
  async function open(asked: object) {
    handlers.get('page/im/open')!(asked)
    await nextTick()
    return chatWindow.get('textarea').element
  }
  const own = { url: `${chat}1`, page: 'chat' }
  const shown = await open(own)
  const isKept = fate === 'keeps'
  // What is typed lives in the element, so the very same textarea means that it was kept, and
  // another one that the page was built anew.
  expect((await open(request)) === shown).toBe(isKept)
  // After a loss, asking for the first address does not bring the first element back.
  expect((await open(own)) === shown, 'by the main window again').toBe(isKept)
})
