import { onMounted } from 'vue'

/** Controls that are shut. The keyboard leaves the button of a colour as soon as its panel opens. */
const SHUT = '.el-select__input[aria-expanded=false], .el-color-picker'

/** Ready-made controls keep Escape for themselves even while they are shut, so their dialog takes the key on the way down. */
export function useEscapeFromControls(
  dialog: () => HTMLElement | null,
  onKey: (event: KeyboardEvent) => void,
) {
  function take(event: KeyboardEvent) {
    const field = event.target as Element
    const isShut = event.key === 'Escape' && field.matches(SHUT)
    if (isShut && field.closest('[role=dialog]') === dialog()) onKey(event)
  }
  onMounted(() => dialog()?.addEventListener('keydown', take, true))
}
