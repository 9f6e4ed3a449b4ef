import { h, render, type Component } from 'vue'

/**
 * Shows a dialog that no view holds: on an element of its own under the page's root, which it
 * leaves when it emits `closed`. Then `after` runs, once.
 */
export function openBox(box: Component, props: Record<string, unknown>, after?: () => void) {
  const element = document.createElement('div')
  const root = document.querySelector('#app') ?? document.body
  root.append(element)
  function close() {
    if (!element.isConnected) return
    render(null, element)
    element.remove()
    after?.()
  }
  const node = h(box, { ...props, onClosed: close })
  render(node, element)
  return { close, exposed: node.component?.exposed ?? {} }
}
