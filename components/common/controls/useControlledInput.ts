import { nextTick, useTemplateRef } from 'vue'

/**
 * Keeps a native check box or radio button at the state that its host gives. The browser changes
 * the mark before anyone is asked, so it is put back unless the host followed.
 */
export function useControlledInput(name: string, state: () => boolean) {
  const input = useTemplateRef<HTMLInputElement>(name)
  return async function settle() {
    await nextTick()
    if (input.value) input.value.checked = state()
  }
}
