/*
 * Decides which buttons stand above a chart. Each button has a test of the security and the
 * period, and `toolButtonsOf` keeps the names whose test passes.
 */
import { showF9 } from '@/app_shell/jumps/f9'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsSHSZ, IsSHSZFund } from '@/dictionaries/market/keyTests'
import { IsFund, IsHSHZConvertibleBond_market } from '@/dictionaries/market/recordTests'
import { Period } from '../hub/periods'
import { anyOf } from '../menus/classes'

type Test = (security: StockCodeKey, period: number) => boolean

const isHomeShare = (security: StockCodeKey) => IsSHSZ(keyOf(security), security.hq_type_code)
const isRecorded = anyOf(isHomeShare, IsSHSZFund, IsHSHZConvertibleBond_market)
/**
 * A fund's minutes get neither drawing nor, through `hasSteps`, overlay and statistics.
 */
const isNoEstimate: Test = (security, period) => !(IsFund(security) && period === Period.Minutes)
const hasSteps: Test = (security, period) =>
  period !== Period.Ticks && period !== Period.PastTicks && isNoEstimate(security, period)

/**
 * The order of the keys is the order on the screen. `satisfies` checks the tests but keeps the
 * exact names, from which `ToolButton` is made.
 */
const buttons = {
  F9深度资料: showF9,
  相似K线: (security, period) => period === Period.Day && isHomeShare(security),
  // Applies to periods below 0, such as `Period.Ticks`.
  复盘: (security, period) => period < 0 && isRecorded(security),
  叠加: hasSteps,
  统计: hasSteps,
  画线: isNoEstimate,
} satisfies Record<string, Test>

export type ToolButton = keyof typeof buttons

/** The buttons above a chart, from left to right. */
export const toolButtonsOf = (security: StockCodeKey, period: number) =>
  (Object.keys(buttons) as ToolButton[]).filter((name) => buttons[name](security, period))
