import { onMounted } from 'vue'

/** A ready-made select keeps Escape for itself even while its list is shut, so its dialog takes the key on the way down. */
export function useEscapeFromSelects(
  dialog: () => HTMLElement | null,
  onKey: (event: KeyboardEvent) => void,
) {
  function take(event: KeyboardEvent) {
    const field = event.target as Element
    const isShut = event.key === 'Escape' && field.matches('.el-select__input[aria-expanded=false]')
    if (isShut && field.closest('[role=dialog]') === dialog()) onKey(event)
  }
  onMounted(() => dialog()?.addEventListener('keydown', take, true))
}
