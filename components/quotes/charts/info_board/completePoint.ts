import type { InfoBoardPoint } from '@/chart_engine'
import { RIGHT_NAMES } from '@/chart_engine/constants/rights'
import { handleDataPrecision, toFixed } from '@/dictionaries/format/numbers'
import { percentOf } from '@/dictionaries/market/values'
import { BACKWARD } from '../kline/barHistory'
import type { MarketType } from './marketType'
import type { BoardChart, KlineInfoData } from './types'

/** Names of periods, by the engine's numbers. */
const periodNames: Readonly<Partial<Record<number, string>>> = {
  0: '日线',
  1: '周线',
  2: '月线',
  3: '年线',
  4: '1分',
  5: '5分',
  6: '15分',
  7: '30分',
  8: '60分',
  11: '120分',
  12: '240分',
}

const adjustmentOf = ({ SourceData: bars }: BoardChart) =>
  bars?.Right === BACKWARD && bars.Exrights.length ? RIGHT_NAMES[BACKWARD] : undefined

/** The change since the close before, in price and in per cent, where the record does not tell it itself. */
export function changesOf(point: Partial<InfoBoardPoint>) {
  const { Close, YClose, Px_precision: decimals = 2 } = point
  const round = (price: number) => handleDataPrecision(price, decimals)
  // A spread and a rate may well stand at 0.
  const isComparable = typeof Close === 'number' && !!YClose
  const ownChange = point.Px_change || (isComparable ? round(Close) - round(YClose) : undefined)
  const change = ownChange?.toFixed(decimals)
  const increase =
    point.Increase ?? (change && YClose ? percentOf(Number(change), YClose) : undefined)
  return { Px_change: change, Increase: increase == null ? undefined : toFixed(increase, 2) }
}

/** Adds what follows from a record: its change in price, per cent and basis points. */
export function completePoint(
  point: InfoBoardPoint,
  chart: BoardChart,
  type: MarketType,
): KlineInfoData {
  const { Close } = point
  const YClose = point.YClose || point.Open
  const isRate = type === 'InterbankRate' || type === 'InterbankRepo'
  return {
    ...point,
    YClose,
    ...changesOf({ ...point, YClose }),
    ...(isRate &&
      typeof Close === 'number' &&
      YClose && { ChangeBP: Number((100 * (Close - YClose)).toFixed(4)) }),
    period: periodNames[chart.Period],
    adjustment: adjustmentOf(chart),
    ...(type === 'InterBankBond' && { InterBankBondDataType: chart.bondHistoryBusinessType }),
  }
}
