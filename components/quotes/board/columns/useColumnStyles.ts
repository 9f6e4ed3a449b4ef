import { computed, type CSSProperties, shallowRef, watch } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import { words } from '@/dictionaries/words'
import type { BoardColumn } from '../params'
import { columnsInSight } from './columnsInSight'
import { textMeasure } from './textMeasure'

const USUAL = 80
const WIDEST = 200
/** Beside the text of a cell. */
const PADDING = 16
/** Beside the caption, for the mark of the order. */
const SORT_MARK = 14

const usualWidths: Partial<Record<string, number>> = {
  index: 55,
  special_marker: 60,
  prod_name: 120,
}

/** Columns of words. All others hold figures, which stand under one another by their last digit. */
const ofWords = new Set(
  words(`
    prod_code prod_name special_marker blockName rise_grp industry rating invest_advisor
    info_is_namecn info_m_manager info_m_company floating_index contract_type business_term
    buy_contributor_name sell_contributor_name
  `),
)

export interface ColumnStyleOptions {
  columns: () => readonly BoardColumn[]
  comparePrefix: () => string | undefined
  frozen: () => number
  /** The width that the columns share, and how far they are scrolled. */
  room: () => number
  scrolled: () => number
  prodNameWidth: () => number | undefined
}

/** How wide columns are, and which of them stay in view. A column grows with its longest text, and never shrinks. */
export function useColumnStyles(options: ColumnStyleOptions) {
  const { columns } = options
  const widths = shallowRef<readonly number[]>([])
  /** The most characters that each column has shown: only longer texts are measured. */
  let longest: number[] = []
  let measure = textMeasure()

  function startWidth({ id, name, canSort }: BoardColumn) {
    if (id === 'prod_name' && options.prodNameWidth()) return options.prodNameWidth()!
    const caption = measure(name) + PADDING + (canSort ? SORT_MARK : 0)
    return Math.min(Math.max(usualWidths[id] ?? USUAL, Math.ceil(caption)), WIDEST)
  }

  watch(
    () => [columns(), options.prodNameWidth(), useRootStore().fontLevel] as const,
    ([wanted]) => {
      measure = textMeasure()
      longest = []
      widths.value = wanted.map(startWidth)
    },
    { immediate: true, flush: 'sync' },
  )

  /** Makes room for a text. */
  function fit(index: number, text: string) {
    if (text.length <= (longest[index] ?? 0)) return
    longest[index] = text.length
    const wanted = Math.min(Math.ceil(measure(text)) + PADDING, WIDEST)
    const isFixed = columns()[index]?.id === 'prod_name' && options.prodNameWidth()
    if (isFixed || wanted <= widths.value[index]!) return
    widths.value = widths.value.with(index, wanted)
  }

  const total = computed(() => widths.value.reduce((sum, width) => sum + width, 0))

  /** Where the frozen columns begin: on a board that scrolls, and only if they leave room for others. */
  const stickyLeft = computed(() => {
    const left: number[] = []
    let end = 0
    for (const width of widths.value.slice(0, options.frozen())) {
      left.push(end)
      end += width
    }
    return end <= options.room() && total.value > options.room() ? left : []
  })

  const styles = computed(() =>
    columns().map(({ id }, index): CSSProperties => {
      const prefix = options.comparePrefix()
      const field = prefix && id.startsWith(prefix) ? id.slice(prefix.length) : id
      const left = stickyLeft.value[index]
      const width = widths.value[index]!
      const isFull = width === WIDEST || width === options.prodNameWidth()
      return {
        width: `${width}px`,
        textAlign: ofWords.has(field) ? 'left' : 'right',
        ...(isFull && { overflow: 'clip' }),
        ...(left !== undefined && { position: 'sticky', left: `${left}px` }),
        // The line behind which the others disappear.
        ...(index === stickyLeft.value.length - 1 && {
          boxShadow: '1px 0 var(--common-border-color)',
        }),
      }
    }),
  )

  /** The places of the columns in sight; the same list until others come. */
  const places = computed<readonly number[]>((before = []) => {
    const now = columnsInSight(widths.value, options.frozen(), options.scrolled(), options.room())
    return now.join() === before.join() ? before : now
  })

  return { styles, places, fit }
}
