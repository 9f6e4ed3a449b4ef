import { zuf } from '@/app_shell/zuf'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { queryFundQuotes } from '@/market_data/live/queries/fundQuotes'
import { isFund } from '@/market_data/live/subscriptions'
import { reshapeQuote } from '../../shared/interbankQuotes'
import { keyOfListed, type ListedSecurity } from '../../shared/listedSecurity'
import { quoteFieldsFor } from '../../shared/quoteWriter'
import { offersOf, withTwins } from '../../shared/twinQuotes'
import { type BoardCell, rowCellWriter } from '../body/rowCells'
import type { BoardColumn, BoardRow, QuoteBoardParams } from '../params'
import { rowWriters, toBoardRow } from '../rows/rowValues'
import { addedValues } from './addedValues'

export interface SheetLayout {
  params: QuoteBoardParams
  columns: readonly BoardColumn[]
  externalDataField?: readonly string[]
}

const BATCH = 100

/** What a row says even without a quote. */
const isIdentity = ({ id }: BoardColumn) => /prod_(code|name)$/.test(id)

/** Quotes by key text. As on the board, an open-end fund has its last net value: no quote server knows that. */
async function quotesOf(keys: readonly string[], fields: string) {
  const quotes: Partial<Record<string, SnapshotRecord>> = {}
  const [funds, others] = [keys.filter(isFund), keys.filter((key) => !isFund(key))]
  const requests = [
    funds.length && queryFundQuotes(funds, (key, quote) => Object.assign(quotes, { [key]: quote })),
    others.length &&
      zuf.api.fin.quote
        .getReal({ en_prod_code: others.join(), fields })
        .then((answer) => Object.assign(quotes, answer)),
  ]
  // What a request that fails would have told is lacking.
  await Promise.allSettled(requests)
  return quotes
}

/** Fills rows with fresh values. Answers those that got no quote, and all that lack anything. */
async function fill(
  rows: readonly BoardRow[],
  { params, columns, externalDataField }: SheetLayout,
) {
  const { comparePrefix = '' } = params
  const writers = rowWriters(params, columns, externalDataField)
  const ids = columns.map(({ id }) =>
    id.startsWith(comparePrefix) ? id.slice(comparePrefix.length) : id,
  )
  const fields = quoteFieldsFor(ids).join()

  /** Answers the rows whose security the servers said nothing of. */
  async function fillSide(prefix: string, write: typeof writers.own) {
    const keyed = rows.flatMap((row) => {
      const key = keyOfListed(row, prefix)
      return key ? { row, key } : []
    })
    if (!keyed.length) return []
    const quotes = await quotesOf(withTwins(keyed.map(({ key }) => key)), fields)
    return keyed.flatMap(({ row, key }) => {
      const quote = quotes[key]
      if (!quote) return row
      write(row, reshapeQuote({ ...quote, prod_code_all: key }))
      const [, twin = ''] = withTwins([key])
      const offers = quotes[twin] && offersOf(twin, quotes[twin])
      if (offers) write(row, offers)
      return []
    })
  }

  const [unquoted, others, added] = await Promise.all([
    fillSide('', writers.own),
    comparePrefix ? fillSide(comparePrefix, writers.other) : [],
    addedValues(
      rows.map((row) => keyOf(row)),
      columns,
    ),
  ])
  for (const row of rows) Object.assign(row, added.of(keyOf(row)))
  return { unquoted, lacking: added.isWhole ? [...new Set([...unquoted, ...others])] : rows }
}

async function fillAll(rows: readonly BoardRow[], layout: SheetLayout) {
  const batches = await Promise.all(
    Array.from({ length: Math.ceil(rows.length / BATCH) }, (_, i) =>
      fill(rows.slice(i * BATCH, (i + 1) * BATCH), layout),
    ),
  )
  return {
    unquoted: batches.flatMap((batch) => batch.unquoted),
    lacking: batches.flatMap((batch) => batch.lacking),
  }
}

/** The captions, and securities as the board would write them now; with the number of rows that lack data. */
export async function boardSheet(securities: readonly ListedSecurity[], layout: SheetLayout) {
  const { columns } = layout
  const { comparePrefix } = layout.params
  const rows = securities.map((security) => toBoardRow(security, comparePrefix))
  const { lacking } = await fillAll(rows, layout)
  // The line may have been silent for a while: by now, it may be back.
  const left = await fillAll(lacking, layout)
  const unquoted = new Set(left.unquoted)

  const write = rowCellWriter({
    columns: columns.map((column) => ({ ...column, render: undefined })),
    comparePrefix,
    watched: new Set(),
  })
  const indices = [...columns.keys()]

  function textsOf(row: BoardRow, index: number) {
    const cells: BoardCell[] = []
    write(row, cells, indices, 0)
    return columns.map((column, i) => {
      if (column.id === 'index') return index + 1
      // "--" would say that there is no such value.
      return unquoted.has(row) && !isIdentity(column) ? '' : String(cells[i]!.content)
    })
  }

  return {
    sheet: [columns.map(({ name }) => name), ...rows.map(textsOf)],
    lacking: left.lacking.length,
  }
}
