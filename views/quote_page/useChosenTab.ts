import { computed, ref, watch } from 'vue'
import type { PanelTab } from './subject'

/** One tab of a list that changes with the security: it stays chosen by its name, as long as there is one. */
export function useChosenTab(tabs: () => readonly PanelTab[]) {
  const name = ref<string>()
  const index = computed(() =>
    Math.max(
      0,
      tabs().findIndex((tab) => tab.name === name.value),
    ),
  )
  const chosen = computed((): PanelTab | undefined => tabs()[index.value])
  watch(
    chosen,
    (tab) => {
      if (tab) name.value = tab.name
    },
    { immediate: true },
  )
  return { index, chosen, choose: (tab: PanelTab) => (name.value = tab.name) }
}
