import { computed, type Ref, shallowRef } from 'vue'
import type { PanelName } from './panels'

/** A tab with the panel that it shows. */
export interface PanelTab {
  name: string
  component: PanelName
  params?: Readonly<Record<string, unknown>>
  /** The panel shows the record under the cursor of the chart. */
  followsCursor?: true
}

/** Names of tabs by the kind of what they are about, the newest last. */
export type TabChoices = ReadonlyMap<string, string>

/**
 * One tab of a list that changes with the security. What the user has chosen for a kind of security stands whenever
 * that kind comes back; a kind without a choice takes the newest that it has a tab for.
 */
export function useChosenTab(
  tabs: () => readonly PanelTab[],
  kind: () => string,
  choices: Ref<TabChoices> = shallowRef(new Map()),
) {
  const ownChoice = computed(() => choices.value.get(kind()))
  const index = computed(() => {
    const names = [ownChoice.value, ...[...choices.value.values()].reverse()]
    const found = names.map((name) => tabs().findIndex((tab) => tab.name === name))
    return found.find((position) => position >= 0) ?? 0
  })

  function choose({ name }: Pick<PanelTab, 'name'>) {
    const others = [...choices.value].filter(([of]) => of !== kind())
    choices.value = new Map([...others, [kind(), name]])
  }

  return { ownChoice, index, chosen: computed(() => tabs()[index.value]), choose }
}
