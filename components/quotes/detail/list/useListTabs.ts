/*
 * Decides which list the quote page shows under its two tabs, a watch list or one received from
 * elsewhere. Each list that arrives in the quotes store is compared with the watch lists: a match
 * chooses that group, anything else is kept as `received` and its tab opened.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { DEFAULT_GROUP } from '@/app_shell/records/watchLists'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { type QuoteList, useQuotesStore } from '@/app_shell/store/quotes'
import { keyOf } from '@/dictionaries/identity/securities'

/** What the quote page lists: a watch list, or the list from which the user came. */
export function useListTabs() {
  const watchLists = useOptionalsStore()
  const quotes = useQuotesStore()

  const chosenGroup = ref(DEFAULT_KEY)
  // If the chosen list is deleted, the default one takes its place without a change to
  // `chosenGroup`.
  const groupId = computed(() =>
    watchLists.data[chosenGroup.value] ? chosenGroup.value : DEFAULT_KEY,
  )
  const group = computed(() => watchLists.data[groupId.value])
  const received = shallowRef<QuoteList>()
  const showsGroup = ref(true)
  // `received` must be set before `showsGroup` turns false, or reading the name throws.
  const tabName = computed(() => (showsGroup.value ? DEFAULT_GROUP : received.value!.name!))
  // Set only when a tab or group is selected, so it does not follow a later renaming.
  const trackTabName = ref('')

  function selectTab(isGroup: boolean) {
    showsGroup.value = isGroup
    trackTabName.value = tabName.value
  }

  function chooseGroup(key: string) {
    chosenGroup.value = key
    showsGroup.value = true
    trackTabName.value = group.value?.name ?? DEFAULT_GROUP
  }

  /** A sector may bear the name of a watch list. */
  const findGroup = (list: QuoteList) =>
    Object.entries(watchLists.data).find(([, { name, items }]) => {
      if (name !== list.name) return false
      const held = new Set(items.map((item) => keyOf(item)))
      // A part is enough: a list of A and B matches a group of A, B and C, and an empty list
      // matches by name alone.
      return list.items.every((item) => held.has(keyOf(item)))
    })?.[0]

  function receive(list: QuoteList | null) {
    if (!list?.name) return
    const key = findGroup(list)
    if (key) chosenGroup.value = key
    else received.value = list
    selectTab(!!key)
  }

  // Comes before the watch, whose immediate run may switch to a received list; afterwards it would
  // undo that.
  selectTab(true)
  watch(() => quotes.marketData, receive, { immediate: true })

  return {
    groups: computed(() =>
      Object.entries(watchLists.data).map(([value, { name }]) => ({ name, value })),
    ),
    groupId,
    groupName: computed(() => group.value?.name ?? DEFAULT_GROUP),
    received,
    showsGroup,
    tabName,
    trackTabName,
    items: computed(() => (showsGroup.value ? group.value : received.value)?.items ?? []),
    /** Not before it is known what the user watches. */
    isEmpty: computed(() => showsGroup.value && group.value?.items.length === 0),
    selectTab,
    chooseGroup,
  }
}
