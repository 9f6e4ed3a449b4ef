/*
 * Loads the products of the selected tab, derives its sub-tabs and exposes the list for the chosen
 * one. `ofTab` loads whenever the tab changes; `ofSubTab` loads only for a paginated sub-tab with
 * markets of its own. Other paginated sub-tabs are cut from the tab's list by `pageOf`, and the
 * rest show that list whole. State and reload follow whichever loader feeds the view.
 */
import { computed, ref, watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { useLoad } from '@/components/common/load/useLoad'
import { ALL } from '@/components/quotes/board/list/ranking'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { useNewDayInSight } from '@/components/quotes/shared/useNewMarketDay'
import { membersOfMarket } from '@/market_data/requests/members'
import {
  getOrderData,
  getSubTabs,
  type GoodsSubTab,
  keptBy,
  pageOf,
  type Product,
  type TypeNames,
} from './goodsSubTabs'
import type { GoodsTab } from './goodsTabs'

/**
 * One shared array, so that an empty result keeps its identity between evaluations.
 */
const none: Product[] = []

async function getSortData(entry: GoodsTab | GoodsSubTab, handle: AbortController) {
  const records = await membersOfMarket(entry.marketCodes ?? [], {
    sort_field_name: 'prod_code',
    start_pos: 0,
    data_count: ALL,
    fields: 'special_marker,contract_classification',
    __abortController__: handle,
  })
  // The two extra fields are copied from the raw record because `keptBy` and `pageOf` filter and
  // sort by them.
  const products = records.map((record) => {
    const { special_marker, contract_classification } = record
    return { ...toListedSecurity(record), special_marker, contract_classification } as Product
  })
  return keptBy(entry, products)
}

interface Summary {
  type_grp?: ({ hq_type_code: string; hq_type_name: string } | null)[]
}

/**
 * Reads the first market group only; a missing group or type list gives an empty map, and null
 * types are skipped.
 */
async function getTypeNames(en_finance_mic: string): Promise<TypeNames> {
  const { data } = await zuf.api.fin.market.getSummary({ en_finance_mic })
  const [{ type_grp = [] } = {}] = data.finance_mic_grp as Summary[]
  return new Map(type_grp.flatMap((type) => (type ? [[type.hq_type_code, type.hq_type_name]] : [])))
}

/** The sub-tabs of a tab of the commodity board, and the products that the board lists for the chosen one. */
export function useGoodsList(selectedTab: () => GoodsTab) {
  const summary = new Map<string, TypeNames>()

  async function typeNamesOf({ key, marketCodes: [market = ''] }: GoodsTab) {
    if (key === 'name') return undefined
    // Stored only after the reply arrives, so a failed request is made again next time instead of
    // leaving an empty entry.
    if (!summary.has(market)) summary.set(market, await getTypeNames(market))
    return summary.get(market)
  }

  async function getTabData(tab: GoodsTab, handle: AbortController) {
    // Neither request needs the other's result, so they run together. A tab with fixed sub-tabs
    // fetches no products here.
    const [products, typeNames] = await Promise.all([
      tab.strictUseConfigSubtabs ? none : getSortData(tab, handle),
      typeNamesOf(tab),
    ])
    const subTabs = getSubTabs(tab, products, typeNames)
    return { subTabs, list: getOrderData(tab, subTabs, products) }
  }
  const ofTab = useLoad(selectedTab, getTabData, { keepsEqual: true })
  const list = computed(() => ofTab.data.value?.list ?? none)
  const subTabs = computed(() => ofTab.data.value?.subTabs ?? [])

  /** The name of the chosen sub-tab, which it keeps from day to day. */
  const chosen = ref<string>()
  // Without this, a sub-tab of the same name in the next tab would be selected instead of its
  // first.
  watch(selectedTab, () => (chosen.value = undefined))
  const subSelectedTab = computed({
    // If the chosen name is gone, the first sub-tab stands in; `chosen` is kept, so the choice
    // returns when the name does.
    get: () => subTabs.value.find(({ name }) => name === chosen.value) ?? subTabs.value[0],
    set: (subTab) => (chosen.value = subTab?.name),
  })
  const page = computed(() =>
    subSelectedTab.value?.isPagination ? subSelectedTab.value : undefined,
  )

  // Undefined when the page has no markets of its own, in which case `ofTab` supplies the data.
  const ofSubTab = useLoad(() => (page.value?.marketCodes ? page.value : undefined), getSortData)
  const load = () => (page.value?.marketCodes ? ofSubTab : ofTab)
  // Contracts come and go with the days.
  useNewDayInSight(() => selectedTab().marketCodes, '商品列表', ofTab.reload)

  return {
    subTabs,
    subSelectedTab,
    products: computed(() => {
      if (!page.value) return list.value
      return pageOf(page.value, page.value.marketCodes ? (ofSubTab.data.value ?? none) : list.value)
    }),
    state: computed(() => load().state.value),
    // Picks the loader at the time of the call, as the sub-tab may have changed since.
    reload: () => load().reload(),
  }
}
