import { computed, ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { debounce } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, isEqualStock, keyOf } from '@/dictionaries/identity/securities'
import type { BoardRow, QuoteBoardParams } from './params'

export interface BoardSelectionOptions {
  /** Names the board among those whose list another screen may ask for. */
  quoteId: string
  params: () => QuoteBoardParams
  rows: () => readonly BoardRow[]
  /** Tells the sectors of the selected security to whoever shows them. */
  updateRelateCode: () => boolean
  selected: (selection: { code: StockCodeKey; index: number }) => void
  /** Both securities of a row that compares two. */
  compared: (pair: { stockCode: StockCodeKey; compareStockCode: StockCodeKey }) => void
}

/** Who walks through a board with the keys has it told where the walk ends. */
const RESTING_TIME = 100

/** Lists may leave types and names to be looked up. */
async function identify(row: BoardRow, prefix = ''): Promise<StockCodeKey> {
  const code = getStockCodeKey(row, prefix)
  const shown = row[`${prefix}display_prod_code`] as string | undefined
  if (shown) code.display_prod_code = shown
  code.hq_type_code ||= (await zuf.api.fin.cache.getHqTypeCode(keyOf(code))) ?? ''
  return code
}

/** The selected row of a board, by its line in the window. */
export function useBoardSelection(options: BoardSelectionOptions) {
  const { params, rows } = options
  const line = ref(-1)
  const row = computed(() => rows()[line.value])
  /** How often the user has chosen a row. Changes of the list move the line, too. */
  let choices = 0
  function choose(wanted: number) {
    choices++
    line.value = wanted
  }

  let told: BoardRow | undefined
  let latest = 0

  async function tell() {
    const selected = row.value
    told = selected
    if (!selected) return
    const turn = ++latest
    const index = line.value
    const code = await identify(selected)
    if (turn !== latest) return
    options.selected({ code, index })
    const selectedId = useCommonStore().selectedTabId
    if (selectedId)
      useQuotesStore().updateCurrentTabLastQuote({ selectedId, quoteId: options.quoteId })
    if (options.updateRelateCode())
      zuf.channel.publish('quote/relatedPlate', { code, eventName: 'change' })
    const { comparePrefix } = params()
    if (comparePrefix) await tellPair(selected, code, comparePrefix)
  }

  async function tellPair(selected: BoardRow, stockCode: StockCodeKey, prefix: string) {
    const compareStockCode = await identify(selected, prefix)
    const known = await zuf.api.fin.cache.getProdDetail(keyOf(compareStockCode))
    compareStockCode.prod_name ||= known?.prod_name
    if (selected === row.value) options.compared({ stockCode, compareStockCode })
  }

  function tellNews() {
    if (told !== row.value) void tell()
  }
  watch(row, debounce(tellNews, RESTING_TIME))

  watch(
    () => params().selectedRowId,
    (wanted) => {
      if (wanted !== undefined) line.value = wanted
    },
    { immediate: true },
  )

  return {
    line: computed({ get: () => line.value, set: choose }),
    row,
    choices: () => choices,
    /** The host is about to act on the selection: it must know a row that has not rested yet. */
    tellNews,
    /** The user points at a row. */
    select(wanted: number) {
      choose(wanted)
      void tell()
    },

    /** Another list has come: it begins where the host wants it. */
    restart() {
      line.value = params().selectedRowId ?? line.value
    },

    /** The list is shorter, or the window lower, than it was. */
    holdLine(available: number) {
      if (available && line.value >= available) line.value = available - 1
    },

    /** The selected security stays selected while a change moves its row, unless it leaves the board's window. */
    follow(change: () => void) {
      const before = row.value
      change()
      const moved = before ? rows().findIndex((each) => isEqualStock(each, before)) : -1
      if (moved >= 0) line.value = moved
    },
  }
}
