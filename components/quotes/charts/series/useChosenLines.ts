import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { type StoredOptions, useStored } from '@/app_shell/storage/useStored'
import type { SeriesLine } from './types'

export interface LineStorage {
  /** The key in the store; without one the choice ends with its component. */
  key?: MaybeRefOrGetter<string | undefined>
  per?: StoredOptions<unknown>['per']
  /** Several charts share the key: it holds a record, with a list for each of them. */
  member?: MaybeRefOrGetter<string>
  /** The key holds the ids as one text, joined by ",". */
  isJoined?: boolean
}

/** Which of some lines the user wants to see. At first all that carry no other mark, and never none. */
export function useChosenLines<Line extends SeriesLine>(
  all: () => readonly Line[],
  { key, per = 'user', member, isJoined = false }: LineStorage = {},
) {
  const stored = useStored<unknown>(key, isJoined ? '' : member ? {} : [], { per })

  function storedIds(): string[] {
    const { value } = stored
    if (isJoined) return String(value).split(',')
    const ids = member ? (value as Record<string, unknown>)[toValue(member)] : value
    return Array.isArray(ids) ? ids.map(String) : []
  }

  const shown = computed(() => {
    const ids = storedIds()
    const chosen = all().filter(({ id }) => ids.includes(id))
    const lines = chosen.length ? chosen : all().filter(({ isShow = true }) => isShow)
    return lines.map(({ id }) => id)
  })

  return {
    isRead: stored.isRead,
    /** The ids, in the order of the lines. */
    shown,
    /** All lines, each with its mark. */
    lines: computed(() =>
      all().map((line) => ({ ...line, isShow: shown.value.includes(line.id) })),
    ),
    show(ids: readonly (string | number)[]) {
      if (isJoined) stored.value = ids.join()
      else stored.value = member ? { ...(stored.value as object), [toValue(member)]: ids } : ids
    },
  }
}

/** The chosen lines of a chart that has a key of the page's storage to itself. */
export const useLinesOfPage = <Line extends SeriesLine>(
  all: () => readonly Line[],
  props: { readonly storageKey?: string },
) => useChosenLines(all, { key: () => props.storageKey, per: 'page', isJoined: true })
