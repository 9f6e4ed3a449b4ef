import { words } from '@/dictionaries/words'
import type { ChartKind } from '../hub/types'
import { marketTypeOf } from '../info_board/marketType'
import { infoLabels } from '../info_board/rows'
import type { BoardChart } from '../info_board/types'
import { barKinds } from '../range/kinds'

export interface ExportColumn {
  /** A row of the data window. */
  key: string
  label: string
}

/** Rows of the data window that tell a time, which the table writes in its own way. */
const TIMES = words('dateTitle trendDate trendTime')
const IN_PER_CENT = words('Increase Exchange')

/** What the data window tells of a chart; empty where it knows nothing of such a chart. */
export function getExportColumns(chart: BoardChart): ExportColumn[] {
  if (!chart.StockCodeKey) return []
  const isLeftOut = (key: string) =>
    TIMES.includes(key) || (key === 'AvPrice' && chart.TradeStatus === 'POSMT')
  return infoLabels(chart, marketTypeOf(chart))
    .filter(({ key }) => !isLeftOut(key))
    .map(({ key, label }) => ({
      key,
      label: IN_PER_CENT.includes(key) ? label.trim().replace(/%?$/, '%') : label,
    }))
}

const columnsOf = (labels: Record<string, string>) =>
  Object.entries(labels).map(([key, label]): ExportColumn => ({ key, label }))

const bars = {
  Open: '开盘',
  High: '最高',
  Low: '最低',
  Close: '收盘',
  PxChange: '涨跌',
  Increase: '涨幅%',
  Amplitude: '振幅%',
  Amount: '成交额',
  Vol: '成交量',
}
const offers = { buyPrice: '买价', sellPrice: '卖价' }

/** The columns of charts of which the data window tells nothing. */
export function fixedColumns(kind: ChartKind, hasMinutes: boolean): ExportColumn[] {
  if (barKinds.includes(kind))
    return columnsOf(hasMinutes ? bars : { ...bars, Exchange: '换手率%' })
  if (kind.startsWith('FOREIGN')) return columnsOf({ dealPrice: '成交价', ...offers })
  if (kind.startsWith('GOLBALFOREIGN')) return columnsOf({ ...offers, middlePrice: '中间价' })
  return columnsOf({ trendPrice: '价格' })
}
