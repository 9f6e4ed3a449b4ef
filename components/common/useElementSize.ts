import { onBeforeUnmount, onMounted, reactive } from 'vue'
import type { Size } from './placement'

/** The size of an element's content, as long as its component lives. */
export function useElementSize(element: () => Element | null, changed?: (size: Size) => void) {
  const size = reactive<Size>({ width: 0, height: 0 })
  const observer = new ResizeObserver((entries) => {
    const { width, height } = entries.at(-1)!.contentRect
    Object.assign(size, { width, height })
    changed?.(size)
  })
  onMounted(() => {
    const target = element()
    if (target) observer.observe(target)
  })
  onBeforeUnmount(() => observer.disconnect())
  return size
}
