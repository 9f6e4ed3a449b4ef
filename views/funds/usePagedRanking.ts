import { usePages, type Sight } from '@/components/common/load/usePages'
import { useReachable } from '@/components/common/load/useReachable'
import { useRefresh } from '@/components/common/load/useRefresh'
import { PAGE_SIZE, pageOfRanking, type Ranking } from './ranking'

/** In ms. */
const REFRESH_TIME = 600_000

/** A ranking of any length, of which the pages in sight are loaded, and loaded again now and then. */
export function usePagedRanking(ranking: () => Ranking, sight: () => Sight) {
  const { rowAt, update, ...pages } = usePages(ranking, pageOfRanking, {
    size: PAGE_SIZE,
    sight,
    isSameLength: (now, before) => now.plateCode === before.plateCode,
  })

  const isDue = useReachable()
  useRefresh(update, { every: () => REFRESH_TIME, subject: ranking, isDue })

  return { ...pages, fundAt: rowAt }
}
