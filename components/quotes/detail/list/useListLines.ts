/*
 * Turns listed securities into lines ready to show: price and changes as text with colours, and a
 * brief mark on a price that has just moved. Quotes are written into the live rows, which then
 * request a paint; painting replaces the whole array, since a shallow ref notices nothing less. A
 * new set of rows is painted at once.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { useViewActivity } from '@/components/common/viewActivity'
import { handleValueSuffix, NO_TEXT } from '@/dictionaries/format/fields'
import { formatValueByPlaces } from '@/dictionaries/format/numbers'
import { keyOf } from '@/dictionaries/identity/securities'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { cellColor, cellRules, cellText } from '../../shared/quoteCells'
import { type LiveRow, quoteWriter, toLiveRow } from '../../shared/quoteWriter'
import { useListedRows } from '../../shared/useListedRows'
import { useLiveRows } from '../../shared/useLiveRows'

/** How long a change stays marked, in ms. */
const FLASH_TIME = 600

const flashes = [undefined, 'higher', 'lower'] as const

const write = quoteWriter([
  { id: 'prod_name' },
  { id: 'last_px', backgroundRemind: true },
  { id: 'px_change' },
  { id: 'px_change_rate' },
  { id: 'special_marker' },
])

/** The price of a row and its changes, as they are written and coloured. */
export function figuresOf(row: LiveRow) {
  const rules = cellRules(row)
  function figure(field: string, dress: (text: string) => string) {
    const text = cellText(field, row[field], rules)
    // A missing value gets neither suffix nor colour, and `dress` never has to deal with it.
    if (text === NO_TEXT) return { text }
    return {
      text: handleValueSuffix(field, dress(text)),
      color: cellColor(field, text, row, rules),
    }
  }
  // "0.52" becomes "+0.52"; "-0.52", "0.00" and text that is no number stay as they are.
  const signed = (text: string) => (Number(text) > 0 ? `+${text}` : text)
  return {
    price: figure('last_px', formatValueByPlaces),
    change: figure('px_change', signed),
    rate: figure('px_change_rate', signed),
  }
}

/** What the rows in sight show. Quotes change it eight times a second at most. */
export function useListLines(listed: () => readonly ListedSecurity[]) {
  const view = useViewActivity()
  const { rows, subscribed } = useListedRows(listed, toLiveRow)

  // Kept by row, so a mark outlasts the repaints in between and goes when its row is dropped.
  const marks = new WeakMap<LiveRow, { flash?: string; until: number }>()

  function lineOf(row: LiveRow) {
    const now = performance.now()
    const change = row.animateColor.last_px
    if (change) marks.set(row, { flash: flashes[change], until: now + FLASH_TIME })
    // Taken once: if the change stayed here, each paint would start the 600 ms anew and the mark
    // would never end.
    row.animateColor.last_px = 0
    const mark = marks.get(row)
    const flash = mark && now < mark.until ? mark.flash : undefined
    return { row, key: keyOf(row), flash, ...figuresOf(row) }
  }

  const lines = shallowRef<ReturnType<typeof lineOf>[]>([])
  const painting = paintSchedule(paint)

  function paint() {
    lines.value = rows.value.map(lineOf)
    // Without another quote nothing else would paint again, so painting goes on until the last
    // mark has run out.
    if (lines.value.some(({ flash }) => flash)) painting.request()
  }

  // Must stand below `painting`: the immediate run calls `paint`, which may already use it.
  watch(rows, paint, { immediate: true })
  useLiveRows({
    rows: () => subscribed.value,
    active: () => view.isActive,
    write,
    written: painting.request,
  })
  onScopeDispose(painting.cancel)

  return lines
}
