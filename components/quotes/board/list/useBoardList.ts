import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/components/common/load/latestOnly'
import type { RowWindow } from '@/components/common/rows/rowWindow'
import { quoteBoardTableFields } from '@/dictionaries/fields/boardColumns'
import { keyOf } from '@/dictionaries/identity/securities'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { type BoardColumn, ListKind, type QuoteBoardParams, type SortDirection } from '../params'
import { ALL, type FindCustomSort, type RankRequest } from './ranking'
import { withRanks } from './rankOrder'
import { type Source, sourceOf } from './sources'

type Securities = readonly ListedSecurity[]

export interface BoardSort {
  id: string
  direction: SortDirection
}

export type ListChange = 'new' | 'sorted' | 'edited'

export interface BoardListOptions {
  params: () => QuoteBoardParams
  columns: () => readonly BoardColumn[]
  /** The part of the list that is in sight. */
  rowWindow: () => RowWindow
  active: () => boolean
  canSort: () => boolean
  /** How often the ranks in sight are asked for again; 0 never does. */
  refreshTime: () => number
  customSort: FindCustomSort
  /** Another list is there: a new one, the same one sorted by the user, or with some members changed. */
  replaced: (list: Securities, change: ListChange) => void
  /** The ranks have changed, or some members: carries the change out, which moves the rows in sight. */
  reranked: (apply: () => void) => void
}

const BY_CODE = 'prod_code'

/**
 * The securities of a board in the order in which it shows them. The quote servers sort: the whole list for a load and
 * for a click on a header, and from then on, again and again, the ranks that are in sight.
 */
export function useBoardList(options: BoardListOptions) {
  const { params, columns, rowWindow, active } = options
  const list = shallowRef<Securities>([])
  const state = ref<'loading' | 'ready' | 'failed'>('ready')
  const sort = shallowRef<BoardSort>()
  /** The user has sorted otherwise than the host. */
  const isChanged = ref(false)

  let source: Source | undefined
  const lists = latestOnly()
  const ranks = latestOnly()
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Before the columns are known, any field that boards have will do. */
  function hostSort(): BoardSort | undefined {
    const { sortFieldName, sortType } = params()
    if (!sortFieldName || !options.canSort()) return undefined
    const shown = columns().length ? columns() : quoteBoardTableFields
    const id = shown.some((column) => column.id === sortFieldName) ? sortFieldName : BY_CODE
    return { id, direction: sortType === 0 ? 0 : 1 }
  }

  function requestOf({ id, direction }: BoardSort, start = 0, count = ALL): RankRequest {
    const known = [...columns(), ...quoteBoardTableFields].find((column) => column.id === id)
    return { column: known ?? { id, name: '' }, direction, start, count }
  }

  function show(securities: Securities, change: ListChange) {
    const apply = () => void (list.value = securities)
    if (change === 'edited') options.reranked(apply)
    else apply()
    options.replaced(securities, change)
  }

  /** Puts another list in place; a newer wish for one makes the answer void. */
  async function replace(
    change: ListChange,
    ask: (handle: AbortController) => Promise<Securities>,
  ) {
    ranks.cancel()
    clearTimeout(timer)
    const before = list.value
    const handle = lists.begin()
    const found = await ask(handle).catch(() => undefined)
    if (!lists.end(handle)) return 'void'
    state.value = found || before.length ? 'ready' : 'failed'
    if (found) show(found, change)
    // The first ranks may have come all the same.
    else if (list.value !== before) show(before, 'sorted')
    refreshLater()
    return found ? 'done' : 'failed'
  }

  /** What the page holds itself can be shown in any case, sorted or not. */
  async function readInOrder(from: Source, order: BoardSort | undefined, handle: AbortController) {
    if (!order) return from.list(handle)
    const ranked = from.rank(requestOf(order), handle)
    if (params().type < ListKind.WatchList) return ranked
    return ranked.catch(() => {
      sort.value = undefined
      return from.list(handle)
    })
  }

  /** Takes the rows away: they would pass for those of the next list. */
  function clear() {
    source = undefined
    lists.cancel()
    ranks.cancel()
    clearTimeout(timer)
    list.value = []
    state.value = 'loading'
  }

  async function read(order: BoardSort | undefined, change: ListChange) {
    const from = sourceOf(params(), options.customSort)
    sort.value = order
    if (!from) {
      clear()
      state.value = 'ready'
      return show([], change)
    }
    source = from
    state.value = 'loading'
    const outcome = await replace(change, (handle) => readInOrder(from, order, handle))
    if (outcome !== 'failed') return
    state.value = 'failed'
    show([], change)
  }

  /** Lists what the host asks for, in the host's order. */
  function load() {
    isChanged.value = false
    return read(hostSort(), 'new')
  }

  /** The rows in sight do not wait for the whole list. */
  async function showFirstRanks(from: Source, order: BoardSort) {
    const handle = ranks.begin()
    const asked = from.rank(requestOf(order, 0, rowWindow().count), handle)
    const ranked = await asked.catch(() => undefined)
    if (ranks.end(handle) && lists.isOpen() && ranked)
      show(withRanks(list.value, 0, ranked, keyOf), 'sorted')
  }

  /** A click on a header: largest first, then the other way round. Answers what has come of it. */
  async function sortBy(id: string) {
    const from = source
    if (!from) return 'void'
    const before = sort.value
    // The sorted list may be the first that the user sees.
    const change = state.value === 'ready' ? 'sorted' : 'new'
    const order: BoardSort = { id, direction: before?.id === id && before.direction === 1 ? 0 : 1 }
    sort.value = order
    const sorting = replace(change, (handle) => from.rank(requestOf(order), handle))
    void showFirstRanks(from, order)
    const outcome = await sorting
    // The rows stand in the order before.
    if (outcome === 'failed') sort.value = before
    if (outcome === 'done') isChanged.value = true
    return outcome
  }

  function refreshLater() {
    clearTimeout(timer)
    const wait = options.refreshTime()
    if (wait && active()) timer = setTimeout(refresh, wait)
  }

  /** Asks for the ranks in sight, or for the whole list if it has never come. */
  async function refresh() {
    clearTimeout(timer)
    const from = source
    if (!from || !active() || lists.isOpen()) return
    if (state.value === 'failed')
      return void replace('new', (handle) => readInOrder(from, sort.value, handle))
    if (!sort.value) return
    const { first, count } = rowWindow()
    if (!count) return refreshLater()
    const handle = ranks.begin()
    const asked = from.rank(requestOf(sort.value, first, count), handle)
    const ranked = await asked.catch(() => undefined)
    if (!ranks.end(handle)) return
    // Without an answer the rows stay as they are until the next time.
    if (ranked) options.reranked(() => (list.value = withRanks(list.value, first, ranked, keyOf)))
    refreshLater()
  }

  /** Reads the list anew under its rows, which stay where it does not come. */
  async function renew() {
    // A sector's source holds the members that it has found.
    const from = source && !lists.isOpen() && sourceOf(params(), options.customSort)
    if (!from) return
    const outcome = await replace('edited', (handle) => readInOrder(from, sort.value, handle))
    if (outcome === 'done') source = from
  }

  /** What reads this whole list later, as the servers rank it then. If they do not, it is as the board has it now. */
  function orderReader() {
    const [from, order, shown] = [source, sort.value, list.value]
    const request = order && requestOf(order)
    return async () =>
      from && request ? from.rank(request, new AbortController()).catch(() => shown) : shown
  }

  watch(active, (isActive) => {
    if (!isActive) clearTimeout(timer)
    else if (state.value === 'failed') void read(sort.value, 'new')
    else void refresh()
  })
  watch(columns, (shown, before) => {
    const isSorted = ({ id }: BoardColumn) => id === sort.value?.id
    // Nobody could see what the rows are sorted by, nor undo it.
    if (source && shown.length && before.some(isSorted) && !shown.some(isSorted)) void load()
  })
  onScopeDispose(clear)

  return {
    list,
    state,
    sort,
    isChanged,
    clear,
    load,
    /** Reads the list again and leaves it in the order that it has. */
    reload: () => read(sort.value, 'edited'),
    renew,
    sortBy,
    orderReader,
    refresh,
  }
}
