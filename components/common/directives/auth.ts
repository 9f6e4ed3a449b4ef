import { h, nextTick, render, type Directive } from 'vue'
import NoAuth from '../NoAuth.vue'

export interface AuthBinding {
  /** True: the data may be shown. */
  auth?: boolean
  tip?: string
  title?: string
  icon?: string
  fontSize?: number
}

interface Lock {
  /** Holds the panel while it does not lie over the area. */
  holder: HTMLElement
  binding: string
  texts: Omit<AuthBinding, 'auth'>
}

const locks = new WeakMap<HTMLElement, Lock>()

async function apply(element: HTMLElement, binding: AuthBinding = {}) {
  const lock = locks.get(element)
  const given = JSON.stringify(binding)
  if (!lock || lock.binding === given) return
  lock.binding = given
  await nextTick()
  if (locks.get(element) !== lock) return

  const { auth, ...texts } = binding
  if (auth) return lock.holder.remove()
  element.style.position = 'relative'
  // An empty field keeps what the panel said before.
  for (const [name, value] of Object.entries(texts))
    if (value) Object.assign(lock.texts, { [name]: value })
  render(h(NoAuth, { ...lock.texts }), lock.holder)
  element.append(lock.holder)
}

/** Lays a panel over a data area that the user may not see. */
export const vAuth: Directive<HTMLElement, AuthBinding | undefined> = {
  mounted(element, { value }) {
    locks.set(element, { holder: document.createElement('div'), binding: '', texts: {} })
    void apply(element, value)
  },
  updated: (element, { value }) => void apply(element, value),
  unmounted(element) {
    const lock = locks.get(element)
    if (lock) render(null, lock.holder)
    lock?.holder.remove()
    locks.delete(element)
  },
}
