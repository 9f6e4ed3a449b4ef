// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { createApp, h } from 'vue'
import DetachedPane from './DetachedPane.vue'

it('gives a page the keyboard once it has loaded, unless a menu is open over it', () => {
  document.body.innerHTML = '<button>×</button><div role="menu" tabindex="-1"></div><main></main>'
  const [cross, menu, host] = document.body.children as unknown as HTMLElement[]
  createApp(() => h(DetachedPane, { show: true }, () => h('zuf-webview', { tabindex: 0 }))).mount(
    host!,
  )
  const page = host!.querySelector<HTMLElement>('zuf-webview')!
  const holder = (owner: HTMLElement) => {
    owner.focus()
    page.dispatchEvent(new Event('load'))
    return document.activeElement
  }
  expect([holder(cross!), holder(menu!)]).toEqual([page, menu])
})
