import { useLoad } from '@/components/common/load/useLoad'
import { useRefresh } from '@/components/common/load/useRefresh'
import { useViewActivity } from '@/components/common/viewActivity'
import type { StockCodeKey } from '@/contract/security'
import { useNewMarketDay } from '../../shared/useNewMarketDay'
import type { PanelProps } from '../security'

/** What the data services link to a security: asked again with a new market day, and when the user comes back. */
export function useRelated<Row>(
  props: PanelProps,
  request: (security: StockCodeKey) => Promise<Row[]>,
) {
  const view = useViewActivity()
  const load = useLoad(
    () => (props.stockCodeKey.prod_code ? props.stockCodeKey : undefined),
    request,
  )
  useRefresh(load.reload)
  const market = () => props.stockCodeKey.finance_mic
  useNewMarketDay(market, '关联品种', () => view.isActive && load.reload())
  return load
}
