import { computed, ref, shallowRef, watch } from 'vue'
import { INTERBANK } from '@/components/bond/codes'
import { stateOfChain, useLoad } from '@/components/common/load/useLoad'
import { usePages, type Sight } from '@/components/common/load/usePages'
import { useReachable } from '@/components/common/load/useReachable'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import {
  boardKinds,
  listOfKind,
  PAGE_SIZE,
  pageOfBonds,
  type BoardKind,
  type BoardOrder,
  type BondSearch,
} from './bonds'
import type { BondSearchParams } from './filter'

export interface BondPagesSetup {
  kind: BoardKind
  /** Every new record is a new search, also an equal one. */
  filter: () => BondSearchParams
  sight: () => Sight
  /** In ms: the interbank lists grow through the day. */
  refreshInterval: number
  /** The list begins anew. */
  onReload: () => void
}

/** The bonds of a board. On the interbank market the quote server first says which have business, and in which order. */
export function useBondPages({ kind, filter, sight, refreshInterval, onReload }: BondPagesSetup) {
  const isCFETS = kind !== 'exchangeBond'
  const order = shallowRef<BoardOrder>()
  const turn = ref(0)
  const isDue = ref(false)

  function reload() {
    turn.value++
    isDue.value = false
    onReload()
  }
  watch([filter, order], reload, { flush: 'sync' })

  const list = useLoad(
    () => (isCFETS ? turn.value : undefined),
    (_, handle) => listOfKind(kind, order.value, handle),
  )

  const search = computed((): (BondSearch & { turn?: number }) | undefined => {
    if (!isCFETS) return { kind, filter: filter(), order: order.value, turn: turn.value }
    return list.state.value === 'ready'
      ? { kind, filter: filter(), GilCodes: list.data.value }
      : undefined
  })
  const pages = usePages(() => search.value, pageOfBonds, { size: PAGE_SIZE, sight })

  const isReachable = useReachable()
  watch(
    turn,
    (_, __, onCleanup) => {
      if (!isCFETS) return
      const timer = setTimeout(() => (isDue.value = true), refreshInterval)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  // Terms and valuations are a day's.
  useNewMarketDay(isCFETS ? INTERBANK : 'XSHG', boardKinds[kind].name, () => (isDue.value = true))
  watch([isReachable, isDue], () => isReachable() && (isDue.value ? reload() : pages.load()))

  const ofPages = { state: pages.state, reload: async () => pages.load() }
  const { state, reload: retry } = stateOfChain(...(isCFETS ? [list] : []), ofPages)
  return { ...pages, order, state, retry }
}
