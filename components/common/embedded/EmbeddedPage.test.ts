// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import EmbeddedPage from './EmbeddedPage.vue'

/**
 * All elements of this name share the mock, so a test can count the calls without looking for the
 * instance.
 */
const reload = vi.fn()
customElements.define(
  'zuf-webview',
  class extends HTMLElement {
    reload = reload
  },
)

test('another try shows neither the lost page nor nothing, and gives a silent server up again', async () => {
  // The clock is replaced before mounting, so that timers the component starts run on the fake
  // one.
  vi.useFakeTimers()
  const page = mount(EmbeddedPage, { props: { url: 'http://server.example/page' } })
  const view = page.get('zuf-webview')
  const frame = document.createElement('iframe')
  frame.src = 'http://server.example/page'
  view.element.append(frame)
  const state = () => [page.text(), view.classes('missing')]

  await view.trigger('unreachable')
  // A frame may still report a load after its server was found unreachable; that must not bring
  // the page back as if it had succeeded.
  frame.dispatchEvent(new Event('load'))
  expect(state()).toEqual(['网页未能加载重试', true])
  await page.get('button').trigger('click')
  expect(reload).toHaveBeenCalledOnce()
  expect(state()).toEqual(['正在加载…', true])
  // No event answers the second try, so after 30 s it counts as failed as well.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(state()).toEqual(['网页未能加载重试', true])
  // A page that starts after the try was given up is still shown.
  await view.trigger('started-loading')
  expect(state()).toEqual(['', false])
  page.unmount()
  vi.useRealTimers()
})

test('a page makes room at once for that of another address, but not for its own next fragment', async () => {
  vi.useFakeTimers()
  const page = mount(EmbeddedPage, { props: { url: 'http://server.example/?theme=light#/600036' } })
  const view = page.get('zuf-webview')
  await view.trigger('started-loading')
  view.element.dispatchEvent(new CustomEvent('load', { detail: { title: '' } }))
  const show = async (url: string) => {
    await page.setProps({ url })
    return view.classes('missing')
  }
  // Up to the "#" both addresses are equal, so the loaded page stays visible; below, "theme=dark"
  // changes the part before it and hides the page at once.
  expect(await show('http://server.example/?theme=light#/601318')).toBe(false)
  expect(await show('http://server.example/?theme=dark#/600519')).toBe(true)
  await view.trigger('started-loading')
  expect(view.classes('missing')).toBe(false)
  // The page before this one has started but never reported its load, and still has to make room.
  // Nothing starts afterwards, so 30 s later the failure shows.
  expect(await show('http://server.example/?theme=dark&late#/000001'), 'half loaded').toBe(true)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(page.text()).toBe('网页未能加载重试')
  page.unmount()
  vi.useRealTimers()
})
