import { shallowRef, watch } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import type { BoardColumn } from '../params'
import { explanations } from './explanations'
import { textMeasure } from './textMeasure'

export const WIDEST = 200

const USUAL = 80
/** The room beside the text of a cell. */
const PADDING = 16
/** The width of an icon beside the caption, in sizes of the text. */
const ICON = 7 / 6

const usualWidths: Partial<Record<string, number>> = {
  index: 55,
  special_marker: 60,
  prod_name: 120,
}

const LAST_LATIN = 'ÿ'

/** About how wide a text is: a Chinese character takes the room of two others. */
function weightOf(text: string) {
  let weight = text.length
  for (const character of text) if (character > LAST_LATIN) weight++
  return weight
}

/** How wide the columns of a board are. A column grows with its longest text, and never shrinks. */
export function useColumnWidths(
  columns: () => readonly BoardColumn[],
  prodNameWidth: () => number | undefined,
  isTight = false,
) {
  const root = useRootStore()
  const widths = shallowRef<readonly number[]>([])
  /** The most that each column has shown: only what exceeds it is measured. */
  let heaviest: { text: string; weight: number }[] = []
  let measure = textMeasure()

  const fixedWidth = ({ id }: BoardColumn) => (id === 'prod_name' ? prodNameWidth() : undefined)

  function leastWidth({ id }: BoardColumn) {
    if (!isTight) return usualWidths[id] ?? USUAL
    // Row numbers are never measured.
    return id === 'index' ? Math.ceil(measure('0000')) + PADDING : 0
  }

  function startWidth(column: BoardColumn) {
    const icons = [column.canSort, explanations[column.id]].filter(Boolean).length
    const caption = measure(column.name) + PADDING + icons * ICON * root.textSize
    const usual = Math.max(leastWidth(column), Math.ceil(caption))
    return fixedWidth(column) ?? Math.min(usual, WIDEST)
  }

  function restart() {
    measure = textMeasure()
    heaviest = []
    widths.value = columns().map(startWidth)
  }
  watch(columns, restart, { immediate: true, flush: 'sync' })

  /** Cells that stand still are not written again, and so would never ask for their room. */
  function measureAgain() {
    const shown = heaviest
    restart()
    shown.forEach(({ text }, index) => fit(index, text))
  }
  watch([prodNameWidth, () => root.textSize], measureAgain, { flush: 'post' })

  /** Makes room for a text. */
  function fit(index: number, text: string) {
    const weight = weightOf(text)
    if (weight <= (heaviest[index]?.weight ?? 0)) return
    heaviest[index] = { text, weight }
    const wanted = Math.min(Math.ceil(measure(text)) + PADDING, WIDEST)
    if (wanted > widths.value[index]! && !fixedWidth(columns()[index]!))
      widths.value = widths.value.with(index, wanted)
  }

  return { widths, fit }
}
