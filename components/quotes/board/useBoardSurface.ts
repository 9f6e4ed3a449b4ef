/*
 * Turns a board's data into column styles and drawn rows. Widths are worked out first, the styles
 * build on them together with the room and the scroll offset, and the body draws with both. Nearly
 * everything is passed as a getter, so that each part reads the current value.
 */
import { ref } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import { USUAL_TEXT_SIZE } from '@/app_shell/store/settings'
import { useBoardBody } from './body/useBoardBody'
import type { QuoteBoardProps } from './boardProps'
import { useColumnStyles } from './columns/useColumnStyles'
import { useColumnWidths } from './columns/useColumnWidths'
import type { BoardData } from './useBoardData'

/** How a board looks: its columns side by side, and the rows that it draws into an element. */
export function useBoardSurface(
  props: Readonly<QuoteBoardProps>,
  { columns: { columns, frozen }, sight, rows, selection, isInOwnOrder }: BoardData,
  element: () => HTMLElement | null,
) {
  const fields = () => columns.value
  const comparePrefix = () => props.params.comparePrefix
  const root = useRootStore()
  function prodNameWidth() {
    const given = props.params.prodNameWidth
    // Larger text widens the column, smaller text never narrows it: 100 at 1.25 times the usual
    // size gives 125, at 0.8 times still 100. Without a given width the result stays undefined.
    return given && Math.ceil(given * Math.max(1, root.textSize / USUAL_TEXT_SIZE))
  }
  const scrolled = ref(0)

  const { widths, fit } = useColumnWidths(fields, prodNameWidth, props.params.isTight)
  const { styles, shownColumns } = useColumnStyles({
    columns: fields,
    widths: () => widths.value,
    comparePrefix,
    prodNameWidth,
    frozen: () => frozen.value,
    room: () => sight.size.width,
    scrolled: () => scrolled.value,
  })
  const { repaint, aim } = useBoardBody({
    element,
    columns: fields,
    styles: () => styles.value,
    shownColumns: () => shownColumns.value,
    comparePrefix,
    rows: () => rows.value,
    first: () => sight.rowWindow.value.first,
    rowHeight: () => sight.rowHeight.value,
    // A line within the window, whereas first counts from the start of the list.
    selected: () => selection.line.value,
    draggable: isInOwnOrder,
    fit,
  })

  return {
    styles,
    repaint,
    aim,
    scroll: (event: Event) => (scrolled.value = (event.target as Element).scrollLeft),
  }
}

export type BoardSurface = ReturnType<typeof useBoardSurface>
