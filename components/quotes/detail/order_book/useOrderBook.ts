import { computed, shallowRef, watch } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { isSpread } from '@/dictionaries/market/recordTests'
import { categoryOf, priceDecimals, type ReplayableProps } from '../security'
import { useShownQuotes } from '../usePanelQuotes'
import { emptyBook, readBook, type Level } from './levels'

/** As long as a book is empty, it keeps the height that it will probably have: five levels, but for these markets. */
const usualDepths: Partial<Record<string, number>> = { 'XHKG-M': 10, XNAS: 1, XNYS: 1, XASE: 1 }

/** The waiting orders of a security with their changes from quote to quote. */
export function useOrderBook(props: Readonly<ReplayableProps>, depth: () => number) {
  const security = () => props.stockCodeKey
  const code = () => keyOf(security())
  const book = shallowRef(emptyBook)
  const forget = () => (book.value = emptyBook)
  watch(code, forget)

  function take(records: SnapshotRecord[]) {
    const decimals = priceDecimals(security())
    const category = categoryOf(security())
    for (const record of records) {
      const format = {
        decimals,
        sharesPerLot: sharesPerLot(category, record),
        isSpread: isSpread(security()),
      }
      book.value = readBook(record, format, book.value)
    }
  }
  const quotes = useShownQuotes(code, props, { onQuotes: take, onLeap: forget })

  /** Nothing is known of the levels that only keep the height. */
  const shown = (levels: readonly Level[]): readonly (Level | undefined)[] =>
    levels.length
      ? levels.slice(0, depth() || undefined)
      : Array.from({ length: depth() || usualDepths[security().finance_mic] || 5 })
  return {
    record: computed(() => quotes.get()),
    bids: computed(() => shown(book.value.bids)),
    offers: computed(() => shown(book.value.offers)),
  }
}
