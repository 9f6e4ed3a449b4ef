import { computed, reactive, ref, shallowRef } from 'vue'
import { alertResults, readResults } from '@/app_shell/alerts/alertState'
import { jumpToQuote } from '@/app_shell/jumps/jumps'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { WarningResultItem } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { strikeOf } from '@/dictionaries/alerts/records'
import { getStockCodeKey, isEqualStock, keyOf } from '@/dictionaries/identity/securities'

export type Results = ReturnType<typeof useResults>

/** Alerts and their results name the market where the type would stand. Nothing for a security that nobody knows. */
export async function securityOf(named: StockCodeKey) {
  const detail = await zuf.api.fin.cache.getProdDetail(keyOf(named)).catch(() => undefined)
  return detail && getStockCodeKey(detail)
}

const read = (results: readonly WarningResultItem[]) =>
  readResults(results).catch(() => showMessageBox({ message: '标记已读失败，请稍后重试' }))

/** The alerts that have struck, of which one is selected. */
export function useResults(onJump: () => void) {
  const common = useCommonStore()
  const security = shallowRef<StockCodeKey>()
  const clicked = ref<string>()

  const selected = computed(() => {
    const all = alertResults.value
    return (
      all.find((result) => strikeOf(result) === clicked.value) ??
      all.find((result) => !result.read_flag && isEqualStock(result, security.value)) ??
      all[0]
    )
  })

  return reactive({
    selected,
    /** Selects the first unread result of a security, or the first of all. */
    show(wanted?: StockCodeKey) {
      security.value = wanted
      clicked.value = undefined
    },
    select(result: WarningResultItem) {
      clicked.value = strikeOf(result)
      void read([result])
    },
    readAll() {
      clicked.value = undefined
      void read(alertResults.value)
    },
    async jump(result: WarningResultItem) {
      const found = await securityOf(result)
      if (!found) return
      await jumpToQuote(found, common.selectedTabId)
      onJump()
    },
  })
}
