import { ref } from 'vue'
import { holdFirst } from '@/components/common/rows/rowWindow'

/** A window that keeps one row in its middle, until the user scrolls that row out of sight. */
export function useFollowedRow(row: () => number, total: () => number) {
  const first = ref(0)
  const count = ref(0)
  let follows = true
  const isInSight = () => row() >= first.value && row() < first.value + count.value

  /** To be called when the row is another one. */
  function follow() {
    follows ||= isInSight()
    if (!follows) return
    const wanted = row() - Math.ceil(count.value / 2) + 1
    first.value = holdFirst({ first: wanted, count: count.value, total: total() })
  }

  return {
    first,
    follow,
    restart: () => void (follows = true),
    resize(rows: number) {
      count.value = rows
      follow()
    },
    scrollTo(index: number) {
      if (index === first.value) return
      first.value = index
      follows = isInSight()
    },
    /** A row that comes in above the window does not move what the user reads. */
    inserted(index: number) {
      if (!follows && index <= first.value) first.value++
    },
  }
}
