import { useCommonStore } from '@/app_shell/store/common'
import { usePages, type Sight } from '@/components/common/load/usePages'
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

  const common = useCommonStore()
  const isDue = () => common.networkStatus === 'ONLINE'
  useRefresh(update, { every: () => REFRESH_TIME, subject: ranking, isDue })

  return { ...pages, fundAt: rowAt }
}
