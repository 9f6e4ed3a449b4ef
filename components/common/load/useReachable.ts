import { useCommonStore } from '@/app_shell/store/common'
import { useViewActivity } from '../viewActivity'

/** Answers whether the user sees the view and its servers can be asked. What failed is tried again once both are so. */
export function useReachable(): () => boolean {
  const [view, common] = [useViewActivity(), useCommonStore()]
  return () => view.isActive && common.networkStatus === 'ONLINE'
}
