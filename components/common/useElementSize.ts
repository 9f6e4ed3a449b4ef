import { onBeforeUnmount, onMounted, reactive } from 'vue'
import type { Size } from './placement'

/** The size of an element's content. While the element is hidden it keeps the one it had. */
export function useElementSize(element: () => Element | null, changed?: (size: Size) => void) {
  const size = reactive<Size>({ width: 0, height: 0 })
  const observer = new ResizeObserver((entries) => {
    const { width, height } = entries.at(-1)!.contentRect
    if (!width && !height) return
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
