import { read } from '@e965/xlsx'
import { inUsualWidth } from '@/dictionaries/format/typed'
import { unpackedSize } from './unpackedSize'

/** A row of an imported sheet; an empty cell is an empty text. */
export interface ImportRow {
  prod_code: string
  prod_name: string
  finance_mic: string
}

/** A sheet has no more. */
const MOST_ROWS = 1_048_576
/** In bytes. The engine holds no longer text. */
const LARGEST = 2 ** 29

/** Only the stored values of the cells count. */
const options = { raw: true, dense: true, cellFormula: false, cellHTML: false, cellText: false }

/** A workbook holds zeros, and so does text of two bytes a letter, which the reader knows by its mark. */
function decode(bytes: Uint8Array) {
  if (bytes.includes(0)) return bytes
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('gb18030').decode(bytes)
  }
}

/** Programs that write plain text keep a code's zeros by a formula, and fill up columns. */
const bare = (text: string) => text.replace(/^="(.*)"$/, '$1').trim()

/**
 * The rows under the captions of the first sheet that hold anything in the columns A to C; nothing where there is
 * more than a sheet can have. Fails for a damaged file.
 */
export function readRows(bytes: Uint8Array): ImportRow[] | undefined {
  if (unpackedSize(bytes) > LARGEST) return undefined
  // Some programs write plain text under the name of a workbook: "000001" is no number there.
  const content = decode(bytes)
  const type = typeof content === 'string' ? 'string' : 'array'
  const { Sheets, SheetNames, bookType } = read(content, { ...options, type })
  const { '!data': cells = [] } = Sheets[SheetNames[0]!]!

  const rows: ImportRow[] = []
  // A damaged file may name a row far below all others: only those that there are can be walked.
  for (const index of Object.keys(cells).map(Number)) {
    const [code = '', name = '', market = ''] = Array.from(cells[index]!.slice(0, 3), (cell) =>
      bare(String(cell?.v ?? '')),
    )
    if (!index || !(code || name || market)) continue
    if (index >= MOST_ROWS) return undefined
    rows.push({
      prod_code: inUsualWidth(code),
      prod_name: name,
      finance_mic: inUsualWidth(market),
    })
  }
  // The reader takes whatever it does not know for plain text.
  if (!rows.length && !/^(xls|biff)/.test(bookType ?? '')) throw new Error('This is no workbook')
  return rows
}

export interface ReadRequest {
  bytes: Uint8Array
  codes: ReadonlySet<string>
}

/** Rows with other codes are only counted: the page would stop for a hundred thousand of them. */
export function readKnown({ bytes, codes }: ReadRequest) {
  const rows = readRows(bytes)
  return rows && { count: rows.length, known: rows.filter(({ prod_code }) => codes.has(prod_code)) }
}
