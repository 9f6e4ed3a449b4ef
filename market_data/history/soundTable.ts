import { NO_VALUE } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import type { HistoryTable } from '@/contract/services/market'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { isSpreadKey } from '@/dictionaries/market/keyTests'
import { globalBenchmarkRate } from '@/dictionaries/market/recordTests'
import { isPrice, toFigure } from '@/dictionaries/market/values'
import { isMissing } from '@/dictionaries/series/bars'
import { words } from '@/dictionaries/words'

/** A figure that is not known is absent. */
type Row = (number | undefined)[]

interface History {
  time: string
  /** What follows it where nothing is asked for by name. */
  usual?: readonly string[]
  /** The first number with too many digits for a time: some markets write further ones. */
  timeLimit: number
  /** Puts the rows of a security right, each by itself. */
  mendOf?: (fields: readonly string[], key: string) => (row: Row) => void
}

const DAY_PRICES = ['open_px', 'high_px', 'low_px']

/**
 * A day without deals has no price, though some servers write zeros; a close alone stands for the day's other prices.
 * Only a spread or a central bank's rate may be 0.
 */
function mendBars(fields: readonly string[], key: string) {
  const close = fields.indexOf('close_px')
  const others = DAY_PRICES.map((name) => fields.indexOf(name)).filter((column) => column >= 0)
  const mayBeZero = isSpreadKey(key) || globalBenchmarkRate({ finance_mic: marketOfKey(key) })
  return (row: Row) => {
    const isQuiet = !mayBeZero && !others.some((column) => isPrice(row[column]))
    if (isQuiet && row[close] === 0) row[close] = undefined
    for (const column of others) if (isQuiet || row[column] === undefined) row[column] = row[close]
  }
}

const minutes: History = { time: 'min_time', timeLimit: 1e12 }
const ticks: History = {
  time: 'business_time',
  usual: words('hq_px business_amount business_balance business_count business_direction amount'),
  timeLimit: 1e14,
}
const histories = {
  candle: { ...minutes, mendOf: mendBars },
  trend: minutes,
  tick: ticks,
  tickauction: ticks,
}

export type HistoryName = keyof typeof histories

/** Reads the cells of a row in place. Answers whether it has a time: one damaged row must not cost a chart all others. */
function readRow(row: unknown, time: number, timeLimit: number): row is Row {
  if (!Array.isArray(row)) return false
  for (let i = 0; i < row.length; i++) {
    const value = row[i] as unknown
    if (typeof value === 'number' && !isMissing(value)) continue
    const figure = toFigure(value) ?? NaN
    row[i] = isMissing(figure) ? undefined : figure
  }
  while (row[time] >= timeLimit) row[time] = Math.floor(row[time] / 10)
  return row[time] !== undefined
}

/** Some servers give the price of a tick the name that it has in a quote. */
const placeOf = (fields: readonly string[], name: string) =>
  fields.indexOf(name === 'hq_px' && !fields.includes(name) ? 'last_px' : name)

/** The time, then what was asked for in its order: callers count on these places, and servers may tell more. */
function arrange(table: HistoryTable, time: number, asked: string[]) {
  const { fields, ...lists } = table
  const columns = [time, ...asked.map((name) => placeOf(fields, name))]
  if (columns.every((column, i) => column === i)) return
  table.fields = [fields[time]!, ...asked]
  for (const [key, rows] of Object.entries(lists) as [string, Row[]][])
    table[key] = rows.map((row) => columns.map((column) => row[column])) as number[][]
}

/**
 * Where a column has a name of its own, as the price may, only the places tell what is what. A price that stands there
 * under both of its names would move what follows.
 */
function inUsualOrder(fields: readonly string[], time: string, usual: readonly string[]) {
  const isTwice = usual.length > 0 && fields.includes('hq_px') && fields.includes('last_px')
  const oneName = (each: string) => (each === 'last_px' ? 'hq_px' : each)
  const names = isTwice ? [...new Set(fields.map(oneName))] : fields
  const others = names.filter((each) => each !== time)
  return others.every((each) => usual.includes(each))
    ? usual.filter((each) => others.includes(each))
    : others
}

/** Rows begin with their time, also where its column has another name, or none. */
function nameTime(table: HistoryTable, time: string) {
  const { fields, ...lists } = table
  if (fields.includes(time)) return
  const [row] = (Object.values(lists) as unknown[]).flat().filter(Array.isArray)
  table.fields = [time, ...fields.slice(row && row.length > fields.length ? 0 : 1)]
}

/** Puts a history right for whoever asks for it. `asked`: the names of its fields, joined by ",". */
export function soundTable(table: HistoryTable, name: HistoryName, asked?: unknown) {
  const { time, usual = [], timeLimit, mendOf } = histories[name] as History
  const others = typeof asked === 'string' ? asked.split(',').filter((each) => each !== time) : []
  // Some servers name no columns where there are no rows.
  table.fields ??= [time, ...others]
  nameTime(table, time)
  const timeColumn = table.fields.indexOf(time)
  for (const key of Object.keys(table)) {
    if (key === 'fields') continue
    const rows = ((table[key] ?? []) as unknown[]).filter((row) =>
      readRow(row, timeColumn, timeLimit),
    )
    if (mendOf) rows.forEach(mendOf(table.fields, key))
    table[key] = rows as number[][]
  }
  arrange(table, timeColumn, others.length ? others : inUsualOrder(table.fields, time, usual))
}

/** The quotes of a day that is over, a row for each: as in any quote, what is not known says so. */
export function soundRecording({ fields, ...rows }: FieldsTable) {
  const status = fields.indexOf('trade_status')
  for (const row of Object.values(rows) as unknown[])
    if (Array.isArray(row))
      for (let i = 0; i < row.length; i++) if (i !== status) row[i] = toFigure(row[i]) ?? NO_VALUE
}
