import { warningService } from '@/app_shell/records/priceAlerts'
import { zuf } from '@/app_shell/zuf'
import type { WarningRequest } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { warningCategoryOf } from '@/dictionaries/alerts/categories'

/** What the user's alerts say of a security. It follows both, and holds nothing that would have to be given back. */
export const useWarningEvent = (security: () => StockCodeKey) => ({
  /** Alerts can be set on this kind of security. */
  get isInWarningVariety() {
    return warningCategoryOf(security()) !== undefined
  },
  /** An alert has struck and is still unread. */
  get isTwinkling() {
    return warningService.getCurrCodeReadFlag(security())
  },
  get isInWarning() {
    return this.isTwinkling || !!warningService.getCurrCodeInWarning(security())
  },
  handleClick: (request: WarningRequest) =>
    zuf.channel.publish('openWarning', { ...request, stockCodeKey: { ...security() } }),
})
