import { useLoad } from '@/components/common/load/useLoad'
import { useRefresh } from '@/components/common/load/useRefresh'
import type { StockCodeKey } from '@/contract/security'
import { figuresOf } from './requests'

/** One data set of a security, fresh whenever the user comes back to it. */
export function useFigures(
  security: () => StockCodeKey | undefined,
  dataSet: Parameters<typeof figuresOf>[1],
) {
  const load = useLoad(security, (asked) => figuresOf(asked, dataSet))
  useRefresh(load.reload)
  return load
}
