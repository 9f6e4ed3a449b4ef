import { zuf } from '../zuf'

/** `<zuf-browserview src="…">`: an empty box over which the window puts a view of its own. */
export class BrowserviewElement extends HTMLElement {
  connectedCallback() {
    if (!this.style.display) this.style.display = 'block'
    requestAnimationFrame(() => {
      const { x, y, width, height } = this.getBoundingClientRect()
      const url = this.getAttribute('src') ?? ''
      void zuf.api.webview.createView({ url, anchor: zuf.id, bounds: { x, y, width, height } })
    })
  }
}

customElements.define('zuf-browserview', BrowserviewElement)

declare global {
  interface HTMLElementTagNameMap {
    'zuf-browserview': BrowserviewElement
  }
}
