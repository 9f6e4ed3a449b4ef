import { shallowRef, watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import { useLoad } from '@/components/common/load/useLoad'
import { ALL } from '@/components/quotes/board/list/ranking'
import type { RankingPlate } from '@/dictionaries/codes/rankingPlates'
import { useRepeat } from './useRepeat'

export interface PlateProps {
  plateList: readonly RankingPlate[]
  /** The tab may ask for a plate by its name. */
  params?: { currPlate?: string }
}

/** The plate that a grid ranks, and the number of its securities. */
export function usePlate(props: Readonly<PlateProps>) {
  const currPlate = shallowRef(props.plateList[0]!)

  function choose(name?: string) {
    currPlate.value = props.plateList.find((plate) => plate.name === name) ?? currPlate.value
  }
  // Another wish for the same plate counts too: the user may have left it since.
  watch(
    () => props.params,
    (params) => choose(params?.currPlate),
    { immediate: true, deep: true },
  )

  const size = useLoad(
    () => currPlate.value.marketCodes,
    async (codes, __abortController__) => {
      const ranked = await zuf.api.fin.quote.sort({
        en_hq_type_code: codes.join(),
        sort_field_name: 'px_change_rate',
        start_pos: 0,
        data_count: ALL,
        fields: 'prod_code',
        __abortController__,
      })
      return ranked.length
    },
  )
  const retry = useRepeat(size.reload)
  watch(size.state, (state) => (state === 'failed' ? retry.later() : retry.cancel()))

  useBackOnline(size.reload)

  return { currPlate, choose, codeListLen: size.data }
}
