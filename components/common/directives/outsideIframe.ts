import type { Directive } from 'vue'

type Handler = () => void

const watched = new Map<HTMLElement, Handler>()

function report(target: Node) {
  for (const [element, handler] of watched) if (!element.contains(target)) handler()
}

const onPress = (event: Event) => report(event.target as Node)

/** A press inside an embedded page reaches only that page; here the focus goes to its frame. */
function onBlur() {
  const frame = document.activeElement
  if (frame instanceof HTMLIFrameElement) report(frame)
}

function bind(element: HTMLElement, handler: Handler) {
  if (!watched.size) {
    document.addEventListener('pointerdown', onPress, true)
    window.addEventListener('blur', onBlur)
  }
  watched.set(element, handler)
}

function unbind(element: HTMLElement) {
  watched.delete(element)
  if (watched.size) return
  document.removeEventListener('pointerdown', onPress, true)
  window.removeEventListener('blur', onBlur)
}

/** Calls its function when the pointer is pressed outside the element, embedded pages included. */
export const vOutsideIframe: Directive<HTMLElement, Handler> = {
  mounted: (element, { value }) => bind(element, value),
  updated: (element, { value }) => bind(element, value),
  unmounted: unbind,
}
