import { computed, reactive, ref } from 'vue'
import { useLoad } from '@/components/common/load/useLoad'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { membersOfMarket } from '@/market_data/requests/members'

/** The curves of a list as tabs. `nameIn` finds in the name of a curve what its tab says. */
export function useCurveTabs(marketType: () => string, nameIn: RegExp) {
  const list = useLoad(marketType, async (code, handle) => {
    const curves = await membersOfMarket(code, { __abortController__: handle })
    return curves.map(toListedSecurity).map((security) => ({
      name: nameIn.exec(security.prod_name ?? '')?.[1] ?? '',
      security,
    }))
  })
  const index = ref(0)
  const curve = computed(() => list.data.value?.[index.value]?.security)
  return { list, curve, strip: reactive({ tabs: list.data, state: list.state, index }) }
}

export type CurveStrip = ReturnType<typeof useCurveTabs>['strip']
