// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { AppletOptions, TabBar, WindowSettings } from '@/contract/services/applet'
import AppletPhone from './AppletPhone.vue'
import { createPhone } from './phone'

/**
 * The options that the phone hands to `init`, so that a test can speak to the phone as its host
 * would.
 */
let host: AppletOptions

vi.mock('@/app_shell/zuf', () => {
  // The promise never resolves, so whatever the phone asks of its host stays undone and only its
  // own state is drawn.
  const init = (options: AppletOptions) => new Promise(() => (host = options))
  return { zuf: fakeZuf({ api: { applet: { init, loadTemplate() {} } } }) }
})

/**
 * The phone is created first because `host` is set by that; `act` runs before mounting, so the
 * first rendering already has the whole state and no tick must be awaited.
 */
function draw(act: () => void) {
  const phone = createPhone('/p', () => {})
  act()
  const global = { config: { warnHandler() {} } }
  return mount(AppletPhone, { props: { phone }, global })
}

const open = (window: WindowSettings, tabBar = false) =>
  host.openPage({ id: 'a', tabBar, window }, () => {})

const tabs = (count: number): TabBar => ({
  list: Array.from({ length: count }, (_, index) => ({ pagePath: `${index}` })),
})

// A single tab gets no button but still keeps its room, while a hidden bar gives up both. Three
// tabs share the width, 100 / 3 = 33.33%.
it.each([
  { bar: tabs(1), widths: [], leavesRoom: true },
  { bar: tabs(3), widths: ['33.33%', '33.33%', '33.33%'], leavesRoom: true },
  { bar: { ...tabs(3), hide: true }, widths: [], leavesRoom: false },
])('draws tabs of $widths', ({ bar, widths, leavesRoom }) => {
  const phone = draw(() => [host.tabBar?.(bar), open({}, true)])
  expect(
    phone.findAll('footer button').map((tab) => (tab.element as HTMLElement).style.width),
  ).toEqual(widths)
  expect(phone.find('.above-tabs').exists()).toBe(leavesRoom)
})

it('shows a badge as its text, as a point, or not at all', () => {
  const phone = draw(() => {
    host.tabBar?.(tabs(3))
    host.tabBarBadge?.(0, 1, '3')
    // Type 0 is a point whatever its value, so the "3" is not written; the text badge with an
    // empty value below is not drawn at all.
    host.tabBarBadge?.(1, 0, '3')
    host.tabBarBadge?.(2, 1, '')
  })
  expect(phone.findAll('sup').map((badge) => badge.text())).toEqual(['3', ''])
})

it.each([
  { window: {}, color: '#ffffff', hasArrow: true },
  { window: { navigationBarTextStyle: 'black' }, color: 'black', hasArrow: true },
  { window: { navigationBarTextStyle: 'red' }, color: 'red', hasArrow: false },
  { window: { navigationStyle: 'custom' }, color: '#ffffff', hasArrow: false },
])('heads a stacked page with $window', ({ window, color, hasArrow }) => {
  const header = draw(() => open(window)).get('header')
  expect(header.element.style.color).toBe(color)
  expect(header.find('button').exists()).toBe(hasArrow)
})

// Only the modal takes its caption from `confirmText`; the other two kinds are given the same
// dialog and keep their fixed captions.
it.each([
  ['authorize', ['拒绝', '允许']],
  ['makePhoneCall', ['取消', '确定']],
  ['modal', ['好']],
] as const)('gives the dialog %s its buttons', async (kind, captions) => {
  const _click = vi.fn()
  const phone = draw(() => host[kind]?.({ confirmText: '好', _click }))
  const buttons = phone.findAll('menu button')
  expect(buttons.map((button) => button.text())).toEqual(captions)
  // The last button is the confirming one: the host hears `true` once, and the dialog is gone
  // after it.
  await buttons.at(-1)!.trigger('click')
  expect(_click.mock.calls).toEqual([[true]])
  expect(phone.find('menu').exists()).toBe(false)
})
