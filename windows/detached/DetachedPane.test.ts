// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { createApp } from 'vue'
import DetachedPane from './DetachedPane.vue'

it('takes the keyboard from what was pressed before, unless a menu is open over the page', () => {
  // By the HTML standard, a div takes focus from a script only with a tabindex, which the menu
  // needs to hold the keyboard at all.
  document.body.innerHTML = '<button>×</button><div role="menu" tabindex="-1"></div><main></main>'
  const [cross, menu, host] = document.body.children as unknown as HTMLElement[]
  const holder = (owner: HTMLElement) => {
    owner.focus()
    const app = createApp(DetachedPane, { show: true })
    app.mount(host!)
    app.unmount()
    return document.activeElement
  }
  // The focused button ends up without focus, which leaves the body active.
  expect([holder(cross!), holder(menu!)]).toEqual([document.body, menu])
})
