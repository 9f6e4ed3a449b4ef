import { computed, ref, watch } from 'vue'
import type { PanelName } from './panels'

/** A tab with the panel that it shows. */
export interface PanelTab {
  name: string
  component: PanelName
  params?: Readonly<Record<string, unknown>>
  /** It shows the record under the cursor of the chart. */
  followsCursor?: true
}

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
  return { name, index, chosen, choose: (tab: Pick<PanelTab, 'name'>) => (name.value = tab.name) }
}
