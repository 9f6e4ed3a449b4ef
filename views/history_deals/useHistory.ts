import { computed, onScopeDispose, ref, watch } from 'vue'
import { useBackOnline } from '@/components/common/load/useBackOnline'
import { useLoad } from '@/components/common/load/useLoad'
import { useViewActivity } from '@/components/common/viewActivity'
import { askExrights, BACKWARD } from '@/components/quotes/charts/kline/barHistory'
import { usePanelQuotes } from '@/components/quotes/detail/usePanelQuotes'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { isPrice } from '@/dictionaries/market/values'
import { nowText } from '@/dictionaries/time/dates'
import { barMinutes } from '@/dictionaries/time/periods'
import { barKindOf } from './barKinds'
import { History } from './history'
import { type Adjust, followQuote, isBeforeOpening, isSuspended } from './liveBar'
import type { Subject } from './requests'

const FUND_REFRESH = 300_000

/** Live prices are not adjusted backward, as the bars may be. */
async function askAdjustment({ security, period, mode }: Subject): Promise<Adjust> {
  const isNeeded = mode === BACKWARD && barKindOf(security).isAdjusted && !IsFund(security)
  const source = { key: keyOf(security) }
  const rights = isNeeded ? await askExrights({ security, source, period, right: mode }) : []
  const [factor = 1, addend = 0] = (rights.at(-1) ?? []).slice(7, 9).map(Number)
  return (price) => price * factor + addend
}

/** New net values come after the close, and before the next opening. */
function mayHaveNewValues() {
  const time = nowText().slice(11)
  return time <= '09:35:00' || time >= '15:00:00'
}

/** The history of a subject for as long as the user sees it, its newest row kept current. */
export function useHistory(subject: () => Subject) {
  const view = useViewActivity()
  const shown = () => (view.isActive ? subject() : undefined)
  const {
    data: history,
    state,
    reload: reloadBars,
  } = useLoad(shown, History.load, {
    isEmpty: ({ rows }) => !rows.length,
  })
  const adjustment = useLoad(shown, askAdjustment)
  const reload = () => Promise.all([reloadBars(), adjustment.reload()])

  /** A later day is asked for once, and once more when it opens: until then the server may have no bar of it. */
  const askedDays = new Set<string>()
  watch(
    () => JSON.stringify(shown()),
    () => askedDays.clear(),
  )

  function take(quote?: SnapshotRecord) {
    const own = history.value
    if (!quote || !own || barMinutes[own.subject.period] || isSuspended(quote)) return
    const newest = own.rows.at(-1)?.find(Boolean)?.time ?? 0
    if (quote.data_timestamp && Number(quote.market_date) > newest && isPrice(quote.last_px)) {
      const day = `${quote.market_date} ${isBeforeOpening(quote)}`
      if (!askedDays.has(day)) void reload()
      askedDays.add(day)
    } else if (adjustment.data.value) {
      followQuote(own, quote, adjustment.data.value)
      revision.value++
    }
  }

  /** Counts the changes inside the history. */
  const revision = ref(0)
  const isFund = computed(() => IsFund(subject().security))
  const quotes = usePanelQuotes(() => (isFund.value ? undefined : keyOf(subject().security)), {
    onQuotes: (received) => take(received.at(-1)),
  })
  watch([history, adjustment.data], () => take(quotes.get()))

  useBackOnline(reload)
  useNewMarketDay(() => subject().security.finance_mic, '历史成交', reload)

  const timer = setInterval(() => isFund.value && mayHaveNewValues() && reloadBars(), FUND_REFRESH)
  onScopeDispose(() => clearInterval(timer))

  return {
    history,
    revision,
    state,
    reload,
    quote: () => quotes.get(),
    /** It tells how to write the rows, also when it is long ago. */
    lastQuote: () => quotes.last(),
  }
}
