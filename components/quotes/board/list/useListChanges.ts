import { getCurrentScope, watch } from 'vue'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { debounce } from '@/app_shell/utils/timing'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import { useNewTries } from '@/components/common/load/useNewTries'
import { useNewDayInSight } from '../../shared/useNewMarketDay'
import type { QuoteBoardProps } from '../boardProps'
import { ListKind } from '../params'
import type { useBoardList } from './useBoardList'

const SETTLING_TIME = 1_000

type BoardList = Pick<
  ReturnType<typeof useBoardList>,
  'clear' | 'list' | 'load' | 'reload' | 'renew' | 'state'
>

/** Loads the list of a board at first, and again when it changes: by its host, the user, a new day or a lost connection. */
export function useListChanges(
  props: Readonly<QuoteBoardProps>,
  { clear, list, load, reload, renew, state }: BoardList,
) {
  const start = () => void load()
  const board = getCurrentScope()
  // The board may be gone by then.
  const startLater = debounce(() => board?.active && start(), SETTLING_TIME)

  /** Hosts may write their lists of codes anew with every change of theirs. */
  function codes() {
    const { blockCode } = props.params
    const isCodes = Array.isArray(blockCode) && typeof blockCode[0] === 'string'
    return isCodes ? blockCode.join() : blockCode
  }
  const listed = [() => props.params.type, codes, () => props.params.blockId]
  const order = [() => props.params.sortFieldName, () => props.params.sortType]

  start()
  watch([...listed, ...order], (_, before) => {
    const isSameList = listed.every((read, index) => read() === before[index])
    if (!isSameList) clear()
    else if (!props.params.sortFieldName) return
    if (!isSameList && codes()?.length && props.isDebounceSort) startLater()
    else start()
  })

  useBackOnline(() => state.value === 'failed' && start())

  useNewTries(() => state.value === 'failed', start)

  // Bonds and contracts come and go with the days.
  const markets = () => [...new Set(list.value.map(({ finance_mic }) => finance_mic))]
  useNewDayInSight(markets, '报价列表', renew)

  const watchList = () =>
    props.params.type === ListKind.WatchList ? String(props.params.blockCode) : ''
  watch(
    [watchList, () => useOptionalsStore().data[watchList()]?.items],
    ([key, items], [keyBefore]) => {
      if (items && key === keyBefore) void reload()
    },
  )
}
