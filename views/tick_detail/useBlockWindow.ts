import { computed, ref, watch } from 'vue'
import type { Size } from '@/components/common/placement'
import { useHeldWindow } from '@/components/common/rows/useHeldWindow'

const ROW_HEIGHT = 26
const MOST_BLOCKS = 5

/** Blocks side by side, each with a row of captions; their rows fill the height exactly. */
export function blocksIn({ width, height }: Size) {
  const slots = Math.floor(height / ROW_HEIGHT)
  const blockCount = Math.max(1, Math.min(MOST_BLOCKS, Math.ceil((width - 300) / 250)))
  const blockRows = Math.max(0, slots - 1)
  return {
    blockCount,
    blockRows,
    count: blockCount * blockRows,
    rowHeight: slots ? height / slots : ROW_HEIGHT,
  }
}

interface List {
  total: () => number
  /** Changes when the list begins anew. */
  edition: () => unknown
  loadOlder: () => Promise<number>
}

/** The rows of a list that fill some blocks: the newest, unless the user has gone back. */
export function useBlockWindow(
  { total, edition, loadOlder }: List,
  blocks: () => ReturnType<typeof blocksIn>,
) {
  const count = computed(() => blocks().count)
  const { held, first, moveTo } = useHeldWindow(total, () => count.value)

  /** The selection is a position on the screen; the last one until the user chooses. */
  const chosen = ref<number>()
  const last = computed(() => Math.max(0, Math.min(count.value, total()) - 1))
  const selected = computed(() => Math.min(chosen.value ?? Infinity, last.value))
  function select(position: number) {
    if (position >= 0 && position <= last.value) chosen.value = position
  }

  let isLoading = false
  watch(edition, () => {
    held.value = chosen.value = undefined
    isLoading = false
  })

  /** The rows on screen stay while older ones come before them. Answers whether the list is still the same. */
  async function extend() {
    if (isLoading) return false
    const own = edition()
    isLoading = true
    const added = await loadOlder()
    if (own !== edition()) return false
    isLoading = false
    if (held.value !== undefined) held.value += added
    return true
  }
  // A window that has grown may want more rows than were loaded for it.
  watch(count, () => total() > 0 && total() < count.value && extend())

  async function pageUp() {
    if (first.value > count.value || (await extend())) moveTo(first.value - count.value)
  }

  function rowUp() {
    if (selected.value > 0) select(selected.value - 1)
    else if (first.value > 0) moveTo(first.value - 1)
    else void extend()
  }

  const moves: Partial<Record<string, () => unknown>> = {
    PageUp: pageUp,
    PageDown: () => moveTo(first.value + count.value),
    ArrowUp: rowUp,
    ArrowDown: () =>
      selected.value < last.value ? select(selected.value + 1) : moveTo(first.value + 1),
    ArrowLeft: () => select(selected.value - blocks().blockRows),
    ArrowRight: () => select(selected.value + blocks().blockRows),
  }

  return {
    first,
    selected,
    select,
    press(event: KeyboardEvent) {
      const move = moves[event.key]
      if (!move) return
      event.preventDefault()
      move()
    },
    turn: ({ deltaY }: WheelEvent) => void (deltaY && moves[deltaY > 0 ? 'PageDown' : 'PageUp']!()),
  }
}
