import { shallowRef } from 'vue'
import type { AppletToast } from '@/contract/services/applet'

const DURATION = 3_000

/** Pictures are named as the sources of a mini-program name them, not as its build does. */
const findImage = (appletPath: string, image: string) =>
  appletPath.replace('dist/web', 'src/').replace(/\/?$/, '/') + image.replace(/^(\.\.\/)+/, '')

export function createToast(appletPath: string) {
  const shown = shallowRef<AppletToast | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined

  function show(toast: AppletToast | null) {
    clearTimeout(timer)
    shown.value = toast?.image ? { ...toast, image: findImage(appletPath, toast.image) } : toast
    if (toast) timer = setTimeout(() => show(null), toast.duration || DURATION)
  }

  return { shown, show }
}
