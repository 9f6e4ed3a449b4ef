/*
 * Sends the usage events of the quote page: a choice in the side column, a list shown or hidden,
 * and a step to another security. Each report names its security by `keyOf` and discards the
 * promise, so a caller neither waits for the tracking nor learns how it ended.
 */
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/** What the page reports of its use. */

const shown = (isShown: boolean) => (isShown ? '显示' : '隐藏')

/** A tab of the side column, or whether the column is there. */
export const reportSideColumn = (security: StockCodeKey, choice: string | boolean) =>
  void zuf.api.sa.track({
    eventName: 'stockoverview_right_region_click',
    info_name: typeof choice === 'boolean' ? shown(choice) : choice,
    stock_name: security.prod_name,
    stock_code: keyOf(security),
  })

export const reportList = (security: StockCodeKey, isShown: boolean) =>
  void zuf.api.sa.track({
    eventName: 'stockoverview_simpleboard_order',
    operation_type: '显隐操作',
    show_or_hide: shown(isShown),
    stock_code: keyOf(security),
  })

/**
 * `left` is the security that is being left, so the call has to come before the store changes. A
 * list named 自选股 is reported as 自选股切换代码.
 */
export const reportStep = (left: StockCodeKey, listName: string) =>
  void zuf.api.sa.track({
    eventName: 'stockoverview_switch_code',
    switching_mode: `${listName}切换代码`,
    stock_code: keyOf(left),
  })
