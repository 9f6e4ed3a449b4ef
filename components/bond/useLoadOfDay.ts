import { useLoad } from '@/components/common/load/useLoad'
import { useViewActivity } from '@/components/common/viewActivity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import { INTERBANK } from './codes'

/**
 * Loads what holds for one day of the interbank market. A hidden view lets a new day pass, as it asks again on every
 * return. `name` is the panel's in the log.
 */
export function useLoadOfDay<Subject, T>(
  name: string,
  subject: () => Subject | undefined,
  request: (subject: Subject, handle: AbortController) => Promise<T>,
) {
  const load = useLoad(subject, request, { renews: true })
  const view = useViewActivity()
  useNewMarketDay(INTERBANK, name, () => view.isActive && load.reload())
  return load
}
