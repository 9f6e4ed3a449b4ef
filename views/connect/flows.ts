import { NO_TEXT } from '@/dictionaries/format/fields'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { isFigure } from '@/dictionaries/market/values'
import type { ConnectFundParams, Measure } from './funds'

/** A quote or a minute of a channel. */
export type FlowRecord = Readonly<Record<string, unknown>>

export interface Flow {
  amount: number
  balance: number
  net: number
  /** The amount may only stand in for a balance that the exchange does not tell. */
  isVeiled: boolean
  /** What is known of the quota in place of a balance. There is no net inflow to show then. */
  state?: '充足' | '暂停'
}

/** Either end of the servers' whole numbers, which both read as this. */
const LARGEST = 2 ** 63

/** States by trade status and amount status. */
const southStates: Partial<Record<string, Flow['state']>> = { 'TRADE 3': '充足', 'HALT 1': '暂停' }

export function flowOf(
  { isNorth }: ConnectFundParams,
  measure: Measure,
  record: FlowRecord = {},
): Flow | undefined {
  const { business_amount: amount, business_balance: balance, trade_status, amount_status } = record
  if (!isFigure(amount) || !isFigure(balance)) return undefined
  if (measure.value === 'BUY') return { amount, balance, net: amount - balance, isVeiled: false }
  const isVeiled = isNorth ? Math.abs(amount) === LARGEST : amount === 0
  const state = isNorth ? '充足' : southStates[`${trade_status} ${amount_status}`]
  return { amount, balance, net: balance - amount, isVeiled, state: isVeiled ? state : undefined }
}

/** The net value as a figure beside others. */
export const shownNet = (flow?: Flow) => (flow?.state ? undefined : flow?.net)

/** The net value as a point of a line. */
export const chartedNet = (flow?: Flow) => (flow?.isVeiled ? 0 : flow?.net)

/** A net buy needs both channels; an inflow is that of the channels which tell theirs. */
export function totalOf(measure: Measure, flows: readonly (Flow | undefined)[]) {
  const known = flows.flatMap((flow) => shownNet(flow) ?? [])
  const needed = measure.value === 'BUY' ? flows.length : 1
  return known.length >= needed ? known.reduce((sum, net) => sum + net) : undefined
}

export const amountText = (amount?: number) =>
  amount === undefined ? NO_TEXT : String(changeChineseUnit(amount))

/** "520亿" for "520.0亿". */
export const roundAmountText = (amount?: number) => amountText(amount).replace(/\.0+(?=\D)/, '')
