/*
 * Builds the questions that can be put to the code tables, all as SQL over one database. Small
 * helpers select securities or sectors by a condition, and the lookups combine them, also with
 * each other: the members of an index come from its sector, or from a block and everything below
 * it. Missing arguments give an empty list rather than an error.
 */
import type {
  CodeTableLookups,
  SectorTableRow,
  SecurityTableRow,
} from '@/contract/services/codeTable'
import { pairedIndexPlates, SECOND_INDEX_COMPANY } from '@/dictionaries/codes/plates'
import type { CodeTableDb } from './CodeTableDb'

type Id = number | string

/** A list travels as one value, however long it is. */
const LIST = '(SELECT value FROM json_each(?))'
const LIKE = "LIKE ? ESCAPE '\\'"

/**
 * Makes wildcards in the text plain characters, which works only together with the ESCAPE of
 * `LIKE`: "100%" becomes "%100\%%".
 */
const containing = (text: string) => `%${text.replace(/[\\%_]/g, '\\$&')}%`

const exchanges = ['XSHE', 'XSHG']

/** One or two digits are in half of all codes: they look only where such a code is likely meant. */
function marketCondition(key: string, leftOut: string[]): [sql: string, markets: string[]] {
  const isShortNumber = key.length <= 2 && !Number.isNaN(Number(key))
  if (!isShortNumber) return ['NOT IN', leftOut]
  const allowed = exchanges.filter((market) => !leftOut.includes(market))
  // One digit searches only the first exchange that is allowed, two digits search both: "60"
  // without XSHE looks in XSHG alone.
  if (allowed.length) return ['IN', allowed.slice(0, key.length)]
  // Both exchanges are left out: two digits search all other markets, while one digit searches
  // every market, these two included.
  return ['NOT IN', key.length === 1 ? [] : exchanges]
}

export function createLookups(db: CodeTableDb): CodeTableLookups {
  // Table and condition become part of the statement, so they must be fixed text; values belong in
  // `param`.
  const where =
    <Row>(table: string) =>
    (condition: string, ...param: unknown[]) =>
      db.sql<Row>({ sql: `SELECT * FROM ${table} WHERE ${condition}`, param })
  const securities = where<SecurityTableRow>('Security')
  const sectors = where<SectorTableRow>('Sector')

  // Answers in the order of the values, not of the table. `CROSS JOIN` makes SQLite go through the
  // list first, and `list.key` is the position in it. Repeated values count once and unknown ones
  // are passed over: 3, 1, 3 gives the rows of 3 and 1.
  const inOrder = <Row>(table: string, column: string, values: readonly Id[]) =>
    db.sql<Row>({
      sql: `SELECT ${table}.* FROM json_each(?) AS list CROSS JOIN ${table} ON ${column} = list.value ORDER BY list.key`,
      param: [JSON.stringify([...new Set(values)])],
    })

  // Nothing equals NULL in SQL, so a missing sector has no securities.
  const ofSector = (sector?: Id) =>
    securities('secuid IN (SELECT secuid FROM SecuSector WHERE sectornum = ?)', sector ?? null)

  const childrenOf = (parents: Id[] = []) =>
    sectors(`parentsectornum IN ${LIST}`, JSON.stringify(parents.map(Number)))

  /** Sectors below another, each after those that hang from it. One that hangs from its own ends the way down. */
  function below(sector: number, above: number[] = []): SectorTableRow[] {
    // The sectors from the start down to this one. A child that is already among them is dropped,
    // without which a circle would recurse forever.
    const path = [...above, sector]
    return childrenOf([sector])
      .filter(({ sectornum }) => !path.includes(sectornum))
      .flatMap((child) => [...below(child.sectornum, path), child])
  }

  function ofIndexSector(id: Id) {
    const [sector] = lookups.GetSectorById([id])
    if (!sector) return []
    const { sectornum } = sector
    // A sector that belongs to a pair answers with the members of both, in the order of the pair.
    const pair = pairedIndexPlates.find((plates) => plates.includes(sectornum))
    return (pair ?? [sectornum]).flatMap(ofSector)
  }

  // A key that is no security is taken for a block code with one more part at its end. An index of
  // its own is answered only where its `gilcode` ends in ".CNI": its sector has the same name and
  // a parent number that begins with the given prefix.
  function ofIndex(key: string) {
    const [index] = lookups.GetSecurityByHsCode([key])
    if (!index) {
      const [block] = lookups.GetSectorByBlockcode([key.replace(/\.[^.]*$/, '')])
      return lookups.GetAllChildSecurityById(block?.sectornum)
    }
    if (!index.gilcode?.endsWith('.CNI')) return []
    const named = 'sectorname = ? AND parentsectornum LIKE ?'
    return ofSector(sectors(named, index.secuabbr, `${SECOND_INDEX_COMPANY}%`)[0]?.sectornum)
  }

  const lookups: CodeTableLookups = {
    GetSecurityBySectorId: ofSector,
    GetChildSectorById: childrenOf,
    // Made numbers first, so that 3 and "3" count as the same id.
    GetSectorById: (ids = []) => inOrder('Sector', 'sectornum', ids.map(Number)),
    // The sector itself comes last. A security that is in several of the sectors appears once for
    // each.
    GetAllChildSecurityById: (sector) =>
      sector === undefined
        ? []
        : [...below(Number(sector)).map(({ sectornum }) => sectornum), sector].flatMap(ofSector),
    GetAllChildSectorById: (sector) =>
      sectors('sectornum = ?', sector ?? null).map((row) => ({
        ...row,
        children: below(row.sectornum),
      })),
    GetSectorByBlockcode: (codes = []) => sectors(`blockcode IN ${LIST}`, JSON.stringify(codes)),
    GetSecurityByHsexchangecode: (market) => securities('hsexchangecode = ?', market ?? null),
    GetSecurityById: (ids = []) => inOrder('Security', 'secuid', ids.map(Number)),
    GetSecurityByHsCode: (keys = []) => inOrder('Security', 'hscode', keys),
    GetSecurityByGilCode: (codes = []) => securities(`gilcode IN ${LIST}`, JSON.stringify(codes)),
    GetSecurityByLikeTradingCode(key, leftOut = [], limit = 200) {
      if (!key) return []
      // "#" stands between the readings of a name's initials.
      const columns = ['tradingcode', 'secuabbr', ...(key.includes('#') ? [] : ['chilspelling'])]
      const matches = columns.map((column) => `${column} ${LIKE}`).join(' OR ')
      const [among, markets] = marketCondition(key, leftOut)
      return securities(
        `(${matches}) AND hsexchangecode ${among} ${LIST} LIMIT ?`,
        ...columns.map(() => containing(key)),
        JSON.stringify(markets),
        limit,
      )
    },
    GetSectorByName: (text) =>
      text
        ? sectors(`sectorname ${LIKE} OR chilspelling ${LIKE}`, containing(text), containing(text))
        : [],
    // The sector wins over the key where both are given.
    GetIndexConstituentStock: (key, sector) =>
      sector ? ofIndexSector(sector) : key ? ofIndex(key) : [],
  }
  return lookups
}
