import { computed, shallowRef } from 'vue'
import {
  getOverlaySymbolDataStorage,
  OverlayOperation,
  removeOverlaidSymbol,
  setOverlaySymbolDataStorage,
  type OverlaySymbolItem,
} from '@/app_shell/choices/overlays'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

const MOST_OVERLAYS = 5

export type Overlay = OverlaySymbolItem & { stockCodeKey: StockCodeKey }

export interface OverlayStorage {
  /** The key in the page storage: "klineOverlaySymbol". */
  overlayName: string
  lineType: string
  /** The key of the chart's own security. */
  symbol: () => string
}

/** Counts the changes of all lists: two charts of one security show the same. */
const changes = shallowRef(0)

/** Takes a security that is gone off all charts. */
export function leaveCharts(key: string) {
  removeOverlaidSymbol(key)
  changes.value++
}

/** A curve laid over others is kept without a security of its own: the record is one itself. */
const withSecurity = (item: OverlaySymbolItem | null) => ({
  stockCodeKey: item as StockCodeKey,
  ...item,
})

const isWhole = (item: Partial<OverlaySymbolItem>): item is Overlay =>
  Boolean(item.Symbol && item.stockCodeKey?.prod_code && item.stockCodeKey.finance_mic)

/** The securities that the user laid over a chart, as they are kept for its security. */
export function useOverlayList(
  { overlayName, lineType, symbol }: OverlayStorage,
  most = MOST_OVERLAYS,
) {
  const items = computed((): readonly Overlay[] => {
    void changes.value
    const stored = getOverlaySymbolDataStorage(overlayName, symbol(), lineType)
    return Array.isArray(stored) ? stored.map(withSecurity).filter(isWhole) : []
  })
  const isFull = () => items.value.length >= most
  /** Whether a security is in the chart already, by itself or over it. */
  const isShown = (security: StockCodeKey) => {
    const key = keyOf(security)
    return key === symbol() || items.value.some(({ Symbol }) => Symbol === key)
  }

  function write(operation: OverlayOperation, item?: Overlay) {
    setOverlaySymbolDataStorage(overlayName, operation, symbol(), lineType, item)
    changes.value++
  }
  /** The whole list is written, which leaves damaged records behind. */
  function keep(list: readonly Overlay[]) {
    write(OverlayOperation.Clear)
    for (const item of list) write(OverlayOperation.Add, item)
  }

  return {
    items,
    most,
    isFull,
    isShown,
    add(security: StockCodeKey) {
      const { finance_mic, hq_type_code } = security
      const Symbol = keyOf(security)
      if (isShown(security) || isFull()) return
      const marketCode = `${finance_mic}.${hq_type_code}`
      const stockCodeKey = { ...security }
      keep([
        ...items.value,
        { ...security, Symbol, symbolTypeCode: hq_type_code, marketCode, stockCodeKey },
      ])
    },
    remove: (key: string) => keep(items.value.filter(({ Symbol }) => Symbol !== key)),
    clear: () => keep([]),
  }
}

export type OverlayList = ReturnType<typeof useOverlayList>
