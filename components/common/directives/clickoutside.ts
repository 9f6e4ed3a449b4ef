import type { Directive } from 'vue'

type Handler = (event: Event) => void

interface Watch {
  handler: Handler
  listener: Handler
  timer: ReturnType<typeof setTimeout>
}

const watches = new WeakMap<HTMLElement, Watch>()
const events = ['click', 'contextmenu']

/** Calls its function with every click and right-click outside the element. */
export const vClickoutside: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    const watch: Watch = {
      handler: value,
      listener: (event) => {
        if (!event.composedPath().includes(element)) watch.handler(event)
      },
      // Not before the next turn: the click that made the element must not count.
      timer: setTimeout(() => {
        for (const event of events) document.addEventListener(event, watch.listener, true)
      }),
    }
    watches.set(element, watch)
  },
  updated(element, { value }) {
    const watch = watches.get(element)
    if (watch) watch.handler = value
  },
  unmounted(element) {
    const watch = watches.get(element)
    if (!watch) return
    clearTimeout(watch.timer)
    for (const event of events) document.removeEventListener(event, watch.listener, true)
    watches.delete(element)
  },
}
