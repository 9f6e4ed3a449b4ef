import { computed, type CSSProperties } from 'vue'
import { words } from '@/dictionaries/words'
import type { BoardColumn } from '../params'
import { columnsInSight } from './columnsInSight'
import { WIDEST } from './useColumnWidths'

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
  widths: () => readonly number[]
  comparePrefix: () => string | undefined
  prodNameWidth: () => number | undefined
  /** How many columns stay in view at the left. */
  frozen: () => number
  /** The width that the columns share, and how far they are scrolled. */
  room: () => number
  scrolled: () => number
}

/** Where the columns of a board stand, and which of them are in sight. */
export function useColumnStyles(options: ColumnStyleOptions) {
  const { columns, widths, frozen, room } = options

  /**
   * Where the frozen columns begin, and the last one ends: on a board that scrolls, if another column fits beside them.
   * In a narrower gap no figure could ever be read.
   */
  const stickyEdges = computed(() => {
    const ends: number[] = []
    for (const width of widths()) ends.push((ends.at(-1) ?? 0) + width)
    const isNeeded = ends.at(-1)! > room() && (ends[frozen()] ?? Infinity) <= room()
    return isNeeded ? [0, ...ends].slice(0, frozen() + 1) : []
  })

  /** The line behind which the others disappear. Outside of the cells it would, in a zoomed window, shine between them. */
  const edge = { boxShadow: 'inset -1px 0 var(--common-border-color)' }

  function styleOf({ id }: BoardColumn, index: number): CSSProperties {
    const prefix = options.comparePrefix()
    const field = prefix && id.startsWith(prefix) ? id.slice(prefix.length) : id
    const width = widths()[index]!
    const isFull = width === WIDEST || width === options.prodNameWidth()
    const edges = stickyEdges.value
    const isSticky = index < edges.length - 1
    const hasWords = ofWords.has(field)
    return {
      width: `${width}px`,
      textAlign: hasWords ? 'left' : 'right',
      ...(isFull && { overflow: 'clip' }),
      // Words take the gap before the next column as well, before any of them is cut.
      ...(isFull && hasWords && { paddingRight: '2px' }),
      // Tab brings a header into sight, and not below those.
      ...(isSticky
        ? { position: 'sticky', left: `${edges[index]}px` }
        : { scrollMarginLeft: `${edges.at(-1) ?? 0}px` }),
      ...(index === edges.length - 2 && edge),
    }
  }

  return {
    styles: computed(() => columns().map(styleOf)),
    /** The indices of the columns in sight; the same list until others come. */
    shownColumns: computed<readonly number[]>((before = []) => {
      const now = columnsInSight(widths(), frozen(), options.scrolled(), room())
      return now.join() === before.join() ? before : now
    }),
  }
}
