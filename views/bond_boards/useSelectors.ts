import { computed } from 'vue'
import { useLoad } from '@/components/common/load/useLoad'
import { queryRows } from '@/market_data/requests/dataBrowser'
import { selectorsOf, type Option, type Selector } from './filter'

export interface ShownSelector extends Selector {
  /** Asks again for options that could not be loaded. */
  retry?: () => unknown
}

async function optionsOf(query: string): Promise<Option[]> {
  const rows = await queryRows<[string, Option['value']]>(query, { WriteType: 'json' })
  return rows.map(([name, value]) => ({ name, value }))
}

/** The selectors of a filter, with the options that only the server knows. */
export function useSelectors(isCFETS: boolean) {
  const all = selectorsOf(isCFETS).map((selector) => ({
    selector,
    load: selector.query ? useLoad(() => selector.query, optionsOf) : undefined,
  }))
  return computed(() =>
    all.map(({ selector, load }): ShownSelector => {
      const retry = load?.state.value === 'failed' ? load.reload : undefined
      return { ...selector, options: load?.data.value ?? selector.options, retry }
    }),
  )
}
