import { computed, ref, watch, type Ref } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { useViewActivity } from '@/components/common/viewActivity'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { marketRules } from '@/market_data/rules'
import { useTopic } from '@/components/common/useTopic'
import { Period } from '../hub/periods'
import { dayCounts, periodsOf, type PeriodEntry } from './periodList'

const FEWEST_DAYS = 2

/** Whether a fund is a money-market fund; its type may have to be asked for. */
function useCurrencyFund(security: () => StockCodeKey) {
  const isCurrencyFund = ref(false)
  watch(
    () => keyOf(security()),
    async (key) => {
      isCurrencyFund.value = false
      const answer = await marketRules.IsCurrencyFund(security())
      if (key === keyOf(security())) isCurrencyFund.value = answer
    },
    { immediate: true },
  )
  return isCurrencyFund
}

/** The periods that a security has, and the ways to choose one. */
export function usePeriods(
  security: () => StockCodeKey,
  currentType: Ref<number>,
  onDayCount: (count: number) => void,
) {
  const isCurrencyFund = useCurrencyFund(security)
  const list = computed(() => periodsOf(security(), isCurrencyFund.value))
  const index = computed(() => list.value.findIndex(({ value }) => value === currentType.value))
  const dayCount = ref(1)

  function setDayCount(count: number) {
    if (count === dayCount.value) return
    dayCount.value = count
    onDayCount(count)
  }

  /** A security without the present period begins with its first one. */
  watch(
    [list, currentType],
    ([[first]]) => {
      if (index.value >= 0 || !first) return
      if (currentType.value < 0 && first.value < 0) setDayCount(1)
      currentType.value = first.value
    },
    { immediate: true },
  )
  /** Whoever else chooses a period tells no number of days. */
  watch(
    currentType,
    (code) => {
      if (code !== Period.Days) setDayCount(1)
      else if (dayCount.value === 1) setDayCount(FEWEST_DAYS)
    },
    { immediate: true },
  )

  const report = (operation_type: string) =>
    void zuf.api.sa.track({
      eventName: 'stockoverview_operate_detail',
      operation_variety: '周期切换',
      operation_type,
      stock_code: keyOf(security()),
      stock_name: security().prod_name,
    })

  function choose({ name, value }: PeriodEntry) {
    currentType.value = value
    report(name)
  }

  function chooseDays(count: number) {
    if (count === 1) {
      if (currentType.value === Period.Days) currentType.value = Period.Minutes
      return
    }
    setDayCount(count)
    currentType.value = Period.Days
    const entry = dayCounts.find(({ value }) => value === count)
    if (entry) report(entry.name)
  }

  const view = useViewActivity()
  /** The charts of every view ask for days, also those of securities that have none side by side. */
  useTopic('trend/changeDayCountChartByKeyboard', (count) => {
    const hasDays = list.value.some(({ value }) => value === Period.Days)
    if (view.isActive && hasDays) chooseDays(count || 10)
  })

  const isBars = ({ value }: PeriodEntry) => value > 0

  /** Changes between the first period of the day and the first one of bars. */
  function pressF5() {
    const next = currentType.value > 0 ? list.value[0] : list.value.find(isBars)
    if (next) currentType.value = next.value
  }

  /** Goes on to the next period of the same kind; days side by side need their number. */
  function pressF8() {
    const isWithBars = currentType.value > 0
    const alike = (entry: PeriodEntry) =>
      isBars(entry) === isWithBars && entry.value !== Period.Days
    const next = list.value.slice(index.value + 1).find(alike) ?? list.value.find(alike)
    if (next) currentType.value = next.value
  }

  return { list, dayCount, choose, chooseDays, pressF5, pressF8 }
}
