import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/** Reports what is done with the tools around a chart. */
export const useToolReport = (security: () => StockCodeKey) => (operation_type: string) =>
  void usageTracker.trackEventOperateDetail({
    eventName: 'stockoverview_operate_detail',
    operation_variety: '工具按钮点击',
    operation_type,
    stock_code: keyOf(security()),
    stock_name: security().prod_name,
  })
