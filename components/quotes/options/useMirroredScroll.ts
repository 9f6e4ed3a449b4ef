import { reactive } from 'vue'

export type Side = 'Left' | 'Right'

const opposite = { Left: 'Right', Right: 'Left' } as const

/** Keeps two tables at the same horizontal position or, mirrored, equally far from the middle between them. */
export function useMirroredScroll(isMirrored: () => boolean) {
  const distances = reactive({ Left: 0, Right: 0 })

  function follow(side: Side, { target }: Event) {
    const { scrollLeft, scrollWidth, clientWidth } = target as Element
    // A side that has only followed must not lead: their widths differ by a scrollbar, and both would creep.
    if (Math.abs(scrollLeft - distances[side]) < 1) return
    distances[side] = scrollLeft
    distances[opposite[side]] = isMirrored() ? scrollWidth - clientWidth - scrollLeft : scrollLeft
  }

  return { distances, follow }
}
