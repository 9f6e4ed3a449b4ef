import { reactive } from 'vue'

export type Side = 'Left' | 'Right'

const opposite = { Left: 'Right', Right: 'Left' } as const

/** Keeps two tables at the same horizontal position or, mirrored, equally far from the middle between them. */
export function useMirroredScroll(isMirrored: () => boolean) {
  const distances = reactive({ Left: 0, Right: 0 })
  /** How far the left side scrolls: less than the right one, which has the vertical scrollbar beside it. */
  let leftRange: number | undefined

  function follow(side: Side, { target }: Event) {
    const { scrollLeft, scrollWidth, clientWidth } = target as Element
    const range = scrollWidth - clientWidth
    if (side === 'Left') leftRange = range
    // A side that has only followed does not lead.
    if (Math.abs(scrollLeft - distances[side]) < 1) return
    distances[side] = scrollLeft
    const mirrored = Math.max(0, (leftRange ?? range) - scrollLeft)
    distances[opposite[side]] = isMirrored() ? mirrored : scrollLeft
  }

  return { distances, follow }
}
