import type { KlineBar } from '@/dictionaries/series/bars'
import type { KLineDataPacket, PriceBar, ServerValue } from '../types/bars'
import { MapKLineFields } from './fields'

const minuteFields = [
  'date',
  'yclose',
  'open',
  'high',
  'low',
  'close',
  'vol',
  'amount',
  'position',
  'time',
  'px_change',
  'increase',
] as const
const historyFields = [...minuteFields, 'turnover_ratio', 'settlement'] as const

type Field = (typeof historyFields)[number]
type Read = (field: Field) => number | null | undefined

/** Reads numbers that the server sent as text, too; null and missing values stay what they are. */
function number(value: ServerValue | undefined): number | null | undefined {
  return typeof value === 'string' ? Number(value) : value
}

const isNumeric = (value: number | null | undefined): value is number =>
  value !== null && value !== undefined && !Number.isNaN(value)

type Row = Partial<KlineBar> | ServerValue[]

/** The bars of a packet, whether they come from our own pages or from outside. */
export const barsIn = ({ bars, data = [] }: KLineDataPacket): readonly Row[] => bars ?? data

function convert(
  packet: KLineDataPacket,
  fields: readonly Field[],
  complete: (bar: PriceBar, read: Read) => void,
): PriceBar[] {
  const columns = MapKLineFields(fields, packet.fields)
  const precision = packet.px_precision ?? 2
  const divisor = packet.pointerToShares || 100
  return barsIn(packet).map((row) => {
    const read: Read = (field) => (Array.isArray(row) ? number(row[columns[field]]) : row[field])
    const volume = read('vol')
    const bar: PriceBar = {
      Date: Number(read('date')),
      YClose: read('yclose'),
      Open: read('open'),
      High: read('high'),
      Low: read('low'),
      Close: read('close'),
      Vol: isNumeric(volume) ? volume / divisor : undefined,
      Amount: read('amount'),
      Px_precision: precision,
    }
    // A change that the packet does not carry is computed by whoever shows it.
    if (columns.px_change > 0) bar.Px_change = read('px_change')
    if (columns.increase > 0) bar.Increase = read('increase')
    complete(bar, read)
    return bar
  })
}

/** The bars of day, week, month and year periods. One whose open is no number is left out. */
export function JsonDataToHistoryData(packet: KLineDataPacket): PriceBar[] {
  return convert(packet, historyFields, (bar, read) => {
    bar.turnoverRatio = read('turnover_ratio')
    bar.Settlement = read('settlement')
    bar.name = packet.symbol
    const position = read('position')
    if (isNumeric(position)) bar.Position = position
  }).filter(({ Open }) => Open === null || isNumeric(Open))
}

/** The bars of minute and second periods. */
export function JsonDataToMinuteHistoryData(packet: KLineDataPacket): PriceBar[] {
  return convert(packet, minuteFields, (bar, read) => {
    bar.Time = read('time') ?? undefined
    bar.Position = read('position')
  })
}
