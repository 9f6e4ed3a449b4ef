import { inUsualWidth } from '@/dictionaries/format/typed'

/** A row of an imported sheet; an empty cell is an empty text. */
export interface ImportRow {
  prod_code: string
  prod_name: string
  finance_mic: string
}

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

/** The rows under the captions of the first sheet, as far as the columns A to C are used. Fails for a damaged file. */
export async function readRows(bytes: Uint8Array): Promise<ImportRow[]> {
  const { read } = await import('@e965/xlsx')
  // Some programs write plain text under the name of a workbook: "000001" is no number there.
  const content = decode(bytes)
  const type = typeof content === 'string' ? 'string' : 'array'
  const { Sheets, SheetNames, bookType } = read(content, { type, raw: true })
  const sheet = Sheets[SheetNames[0]!]!
  const textAt = (address: string) => bare(String(sheet[address]?.v ?? ''))

  let last = 1
  for (const address of Object.keys(sheet))
    if (/^[A-C]\d/.test(address) && textAt(address)) last = Math.max(last, Number(address.slice(1)))
  // The reader takes whatever it does not know for plain text.
  if (last === 1 && !/^(xls|biff)/.test(bookType ?? '')) throw new Error('This is no workbook')

  return Array.from({ length: last - 1 }, (_, index) => ({
    prod_code: inUsualWidth(textAt(`A${index + 2}`)),
    prod_name: textAt(`B${index + 2}`),
    finance_mic: inUsualWidth(textAt(`C${index + 2}`)),
  }))
}
