import type { CodeTableName } from '@/contract/services/codeTable'
import { words } from '@/dictionaries/words'
import type { CodeTableDb } from './CodeTableDb'

type Row = unknown[]

/** How the rows of a file become those of its table. */
interface FileFormat {
  /** In the order of a row to write. */
  columns: string[]
  split(rows: Row[]): { written: Row[]; deleted: Row[] }
  delete(db: CodeTableDb, deleted: Row[]): void
}

/** A table whose rows begin with their key and end in whether they are deleted. */
function keyed(table: CodeTableName, names: string, adjust = (row: Row) => row): FileFormat {
  const columns = words(names)
  const valuesOf = (row: Row) => columns.map((_, index) => row[index] ?? null)
  return {
    columns,
    split: (rows) => ({
      written: rows.filter((row) => !row.at(-1)).map((row) => adjust(valuesOf(row))),
      deleted: rows.filter((row) => row.at(-1)).map(([key]) => [key]),
    }),
    delete: (db, deleted) => db.run(`DELETE FROM ${table} WHERE ${columns[0]} = ?`, deleted),
  }
}

const [TRADING_CODE, MARKET, KEY] = [2, 8, 9]

/** Code and market follow from the key text, which is what quotes go by. */
function adjustSecurity(row: Row) {
  const [code, market, key] = [row[TRADING_CODE], row[MARKET], row[KEY]] as (string | null)[]
  if (key && market) row[TRADING_CODE] = key.replace(`.${market}`, '')
  else if (key) row[MARKET] = key.replace(`${code}.`, '')
  return row
}

const pairsAt = (index: 1 | 2, rows: Row[]) =>
  rows.flatMap((row) => ((row[index] ?? []) as unknown[]).map((sector) => [row[0], sector]))

const PAIRS_A_STATEMENT = 500

const memberships: FileFormat = {
  columns: ['secuid', 'sectornum'],
  split: (rows) => ({ written: pairsAt(1, rows), deleted: pairsAt(2, rows) }),
  delete(db, deleted) {
    for (let from = 0; from < deleted.length; from += PAIRS_A_STATEMENT) {
      const pairs = deleted.slice(from, from + PAIRS_A_STATEMENT)
      const conditions = pairs.map(() => '(secuid = ? AND sectornum = ?)').join(' OR ')
      db.run(`DELETE FROM SecuSector WHERE ${conditions}`, [pairs.flat()])
    }
  },
}

export const fileFormats: Record<CodeTableName, FileFormat> = {
  Sector: keyed(
    'Sector',
    `sectornum sectorname chilspelling parentsectornum category hascomponents blockcode marketcode
     crossmarket`,
  ),
  SecuSector: memberships,
  Security: keyed(
    'Security',
    `secuid gilcode tradingcode secuabbr chilspelling secucategorycodei secucategorycodeii
     exchangecode hsexchangecode hscode secucategoryone secucategorytwo`,
    adjustSecurity,
  ),
}
