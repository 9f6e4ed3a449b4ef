import { h, render, type Directive } from 'vue'
import RightMenus from '../menu/RightMenus.vue'
import type { RightMenuConfig } from '../menu/rightMenuConfig'

let box: HTMLElement | undefined
let shown: RightMenuConfig | undefined

function close() {
  shown = undefined
  if (box) render(null, box)
}

/** Closes a menu whose subject is gone, unless another has taken its place. */
export function closeRightMenus(menus?: RightMenuConfig) {
  if (menus === shown) close()
}

/** Shows the page's one context menu at the pointer. */
export function openRightMenus(menus: RightMenuConfig, { clientX, clientY }: MouseEvent) {
  if (!box?.isConnected) {
    box = document.createElement('div')
    box.className = 'rightMenuBox'
    ;(document.querySelector('#app') ?? document.body).append(box)
  }
  close()
  shown = menus
  render(h(RightMenus, { menus, clientX, clientY, onClosed: close }), box)
}

const configs = new WeakMap<HTMLElement, RightMenuConfig | undefined>()

function open(event: MouseEvent) {
  event.preventDefault()
  const menus = configs.get(event.currentTarget as HTMLElement)
  if (menus) openRightMenus(menus, event)
}

/** Gives an element the application's own context menu. */
export const vRightMenus: Directive<HTMLElement, RightMenuConfig | undefined> = {
  mounted(element, { value }) {
    configs.set(element, value)
    element.addEventListener('contextmenu', open)
  },
  updated: (element, { value }) => void configs.set(element, value),
  unmounted: (element) => element.removeEventListener('contextmenu', open),
}
