import { watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import { useLoad } from '@/components/common/load/useLoad'
import { nameRefusal } from '@/market_data/requests/refused'
import type { SortParam } from './layouts'
import { SORT_COUNT, type Turn } from './paging'
import { useRepeat } from './useRepeat'

const FIELDS = [
  'prod_code,prod_name,hq_type_code,market_date,data_timestamp',
  'last_px,preclose_px,prev_settlement,trade_status',
].join()

const toTheTop: Turn = { start: 0, first: 0, selected: -1 }

/** One window of a ranking, asked for again and again. Its `turn` says that it is another one than before. */
export function useRanks(sortParam: SortParam, marketCodes: () => readonly string[]) {
  let shownStart = 0
  let wanted: Turn | undefined
  watch(marketCodes, () => (wanted = toTheTop), { flush: 'sync' })

  const refresh = useRepeat(() => ranks.reload())
  const ranks = useLoad(marketCodes, ask, { isEmpty: ({ records }) => !records.length })

  async function ask(codes: readonly string[], handle: AbortController) {
    refresh.cancel()
    const turn = wanted
    const start = turn?.start ?? shownStart
    if (turn === toTheTop) shownStart = 0
    try {
      const records = await zuf.api.fin.quote
        .sort({
          en_hq_type_code: codes.join(),
          sort_field_name: sortParam.sortFieldName,
          sort_type: sortParam.sortType,
          start_pos: start,
          data_count: SORT_COUNT,
          fields: `${FIELDS},${sortParam.sortFieldName}`,
          __abortController__: handle,
        })
        .catch(nameRefusal)
      // The ranking may have become shorter than the way to this window.
      if (!handle.signal.aborted) shownStart = records.length ? start : 0
      return { start, records, turn }
    } finally {
      if (!handle.signal.aborted) {
        wanted = undefined
        refresh.later()
      }
    }
  }

  function load(turn: Turn) {
    wanted = turn
    void ranks.reload()
  }

  useBackOnline(() => load(toTheTop))

  return {
    ...ranks,
    /** One at a time: keys repeat faster than windows come. */
    turnTo: (turn: Turn) => wanted ?? load(turn),
  }
}
