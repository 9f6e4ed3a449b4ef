import { useLoad } from '@/components/common/load/useLoad'
import { useRefresh } from '@/components/common/load/useRefresh'
import { useViewActivity } from '@/components/common/viewActivity'
import type { StockCodeKey } from '@/contract/security'
import { useTopic } from '../../charts/frame/useTopic'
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
  useTopic('quote/marketReset', (markets) => {
    if (view.isActive && markets.includes(props.stockCodeKey.finance_mic)) void load.reload()
  })
  return load
}
