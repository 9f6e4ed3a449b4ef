/*
 * Checks syncing and lookups against a database file in a temporary folder, which is filled anew
 * before each test. Rows go in through `storeReply`, as an answer of the file service would, and
 * are read back through the lookups or plain SQL. The small set of sectors, securities and
 * memberships below is shared, so the expected ids follow from it and tests must not change it in
 * place.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import type { CodeTableFile, CodeTableLookups, CodeTableName } from '@/contract/services/codeTable'
import { CodeTableDb } from './CodeTableDb'
import { createLookups } from './lookups'
import { nextRequest, storeReply } from './sync'

let folder: string
let db: CodeTableDb
let find: CodeTableLookups

/**
 * Values stand in the order of the Sector columns; the last one, beyond the columns, says whether
 * the row is deleted.
 */
const sector = (id: number, parent: number, name = `板块${id}`, block = '') =>
  [id, name, 'BK', parent, 1, 1, block, '', 1, false] as unknown[]

/**
 * The trading code is given as "other" on purpose: storing has to replace it with the part of the
 * key before the market, so "600519.XSHG" gives "600519".
 */
function security(id: number, key: string, name: string, initials = '', gilcode = key) {
  const market = key.split('.').at(-1)
  return [id, gilcode, 'other', name, initials, 1, 2, 3, market, key, 4, 5, false] as unknown[]
}

/**
 * The date also decides the kind of file: "d1" is a whole table, which replaces the old rows, and
 * other dates make a patch.
 */
const file = (name: CodeTableName, rows: unknown[][], FileDate = 'd2'): CodeTableFile => ({
  name,
  attributes: { FileDate, IsPatch: FileDate === 'd1' ? 'false' : 'true' },
  rows,
})
const store = (...data: CodeTableFile[]) => storeReply(db, { success: '1', data })
const ids = (rows: { secuid: number }[]) => rows.map(({ secuid }) => secuid)

/**
 * Sector 1 has the children 2 and 4, and 3 hangs from 2. Sector 9 bears the name of security 4,
 * which is how the members of that index are found.
 */
const sectors = [
  sector(1, 0, '全部', 'X1.XI'),
  sector(2, 1),
  sector(3, 2),
  sector(4, 1, '100%_板块'),
  sector(1405006, 0),
  sector(1110002010057, 0),
  sector(9, 1110005001, '国证成指'),
]
const securities = [
  security(1, '600519.XSHG', '贵州茅台', 'GZMT'),
  security(2, '000605.XSHE', '渤海股份', 'BHGF#BHGB'),
  security(3, '00605.XHKG-M', '中国金融'),
  security(4, '399001.XSHE', '国证成指', '', '399001.CNI'),
]
/**
 * A security, the sectors it is linked to and the sectors it is unlinked from.
 */
const memberships = [
  [1, [1, 3, 1405006], []],
  [2, [2, 9], []],
  [3, [4, 1, 1110002010057], []],
]

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'code-table-'))
  db = new CodeTableDb(join(folder, 'basic_data.db'), () => {})
  find = createLookups(db)
  // A new database has no stored version, so this request resets it and asks for all tables from
  // the earliest date.
  expect(nextRequest(db).FileDate).toEqual(['1970-01-01', '1970-01-01', '1970-01-01'])
  store(
    file('Sector', sectors, 'd1'),
    file('SecuSector', memberships, 'd1'),
    file('Security', securities, 'd1'),
  )
})
afterEach(() => rmSync(folder, { recursive: true }))

describe('a sync', () => {
  it('replaces and deletes rows by their keys, and keeps the date of a table that did not come', () => {
    // `with` copies the row, so the shared one keeps its false flag.
    const deleted = securities[1]!.with(-1, true)
    store(file('Security', [security(1, '600519.XSHG', '茅台'), deleted]))
    expect(find.GetSecurityById([1, 2, 3]).map((row) => row.secuabbr)).toEqual(['茅台', '中国金融'])
    // Only the Security file came, with the default date "d2"; the dates of the other two are
    // carried over.
    expect(nextRequest(db).FileDate).toEqual(['d1', 'd1', 'd2'])
  })

  it('empties a table that comes whole, and has all indexes afterwards', () => {
    store(file('Security', [securities[3]!], 'd1'))
    expect(ids(find.GetSecurityById([1, 4]))).toEqual([4])
    // Indexes that SQLite makes by itself for primary keys have no SQL text and are left out here.
    const sql = "SELECT name FROM sqlite_master WHERE type = 'index' AND sql NOT NULL"
    expect(db.sql({ sql })).toHaveLength(8)
  })

  it('takes code and market from the key text', () => {
    // Without a market, it is the key less the code: "A.T.FX" less "A.T." leaves "FX". A code with
    // a dot in it shows why the key cannot just be split at its first dot.
    store(file('Security', [security(5, 'A.T.FX', '').with(2, 'A.T').with(8, null)]))
    expect(find.GetSecurityById([4, 5])).toMatchObject([
      { tradingcode: '399001', hsexchangecode: 'XSHE', secucategorytwo: 5 },
      { tradingcode: 'A.T', hsexchangecode: 'FX' },
    ])
  })

  it('links and unlinks, also more pairs than a statement holds', () => {
    // Together with sector 1 there are 1,002 pairs to delete, which makes three statements of 500,
    // 500 and 2 pairs.
    const many = Array.from({ length: 1_001 }, (_, index) => index + 10)
    store(file('SecuSector', [[4, [1, 2, ...many], []]]))
    store(file('SecuSector', [[4, [3], [1, ...many]]]))
    const sql = 'SELECT sectornum FROM SecuSector WHERE secuid = 4'
    expect(db.sql({ sql })).toEqual([{ sectornum: 2 }, { sectornum: 3 }])
  })

  it('stores nothing of an answer that fails half-way or is a refusal, and goes on afterwards', () => {
    const renamed = security(1, '600519.XSHG', '茅台')
    // Text that is no number cannot be an integer primary key. The row fails after the Sector
    // table has been emptied, so sector 1 is found below only if that is undone as well.
    expect(() => store(file('Sector', [], 'd1'), file('Security', [renamed, ['?', 0]]))).toThrow(
      /mismatch/,
    )
    expect(() => store(file('Security', [renamed, ['damaged', false]]))).toThrow('truth')
    expect(() => storeReply(db, { success: '0', data: [] })).toThrow('success')
    expect(find.GetSectorById([1])).toHaveLength(1)
    expect(find.GetSecurityById([1])[0]!.secuabbr).toBe('贵州茅台')
    expect(nextRequest(db).FileDate).toEqual(['d1', 'd1', 'd1'])

    store(file('Security', [renamed]))
    // The renamed row must still be there once the database has been connected again.
    db.connectDataBase()
    expect(find.GetSecurityById([1])[0]!.secuabbr).toBe('茅台')
  })

  it('lets no answer name a table of its own choice', () => {
    // `storeReply` passes over the file, as its name is not among the code tables. Let through, it
    // would find no file format and throw.
    store(file('Metadata' as CodeTableName, [], 'd1'))
    expect(nextRequest(db).FileDate).toEqual(['d1', 'd1', 'd1'])
  })

  it('begins anew with a database of another version', () => {
    // The stored version no longer equals the one in the schema, so the next request drops the
    // tables and asks from the start.
    db.run("UPDATE Metadata SET Value = '1.1' WHERE Property = 'version'")
    expect(nextRequest(db).FileDate[0]).toBe('1970-01-01')
    expect(find.GetSecurityById([1])).toEqual([])
  })

  it.each([
    ['is no database', 0],
    ['has damaged tables', 12_288],
  ])('begins anew at its second try with a file that %s', (_, soundBytes) => {
    const path = join(folder, 'basic_data.db')
    // Overwrites everything from that offset on. With 0 the header is lost too; with 12,288 it
    // stays, so the file still passes for a database and the damage shows only in its content.
    writeFileSync(path, readFileSync(path).fill('x', soundBytes))
    db = new CodeTableDb(path, () => {})
    function sync() {
      db.connectDataBase()
      const [asked] = nextRequest(db).FileDate
      store(file('Security', securities))
      return asked
    }
    expect(sync).toThrow(/not a database|malformed/)
    expect(sync()).toBe('1970-01-01')
    // `find` still reads through the database object from before the damage, so the new one needs
    // its own lookups.
    expect(ids(createLookups(db).GetSecurityById([1]))).toEqual([1])
  })
})

// Key, markets left out, ids found. A single digit searches one exchange: "5" finds only security
// 2 in XSHE, and security 1 once XSHE is left out. With both exchanges left out it searches all
// markets. "gzm" finds "GZMT" because SQLite's LIKE ignores the case of ASCII letters.
it.each<[string, string[], number[]]>([
  ['5', [], [2]],
  ['5', ['XSHE'], [1]],
  ['5', ['XSHG'], [2]],
  ['5', ['XSHE', 'XSHG'], [1, 2, 3]],
  ['60', [], [1, 2]],
  ['60', ['XSHE'], [1]],
  ['60', ['XSHE', 'XSHG'], [3]],
  ['605', [], [2, 3]],
  ['605', ['XHKG-M'], [2]],
  ['gzm', [], [1]],
  ['茅台', [], [1]],
  ['F#B', [], []],
  ['%', [], []],
  ['6_0', [], []],
  ['', [], []],
])('searches "%s" without %j', (key, leftOut, found) => {
  expect(ids(find.GetSecurityByLikeTradingCode(key, leftOut))).toEqual(found)
})

// The order of the ids counts. For sector 1 the securities come from the sectors 3, 2, 4 and then
// 1 itself, which gives 1, 2, 3 and again 1, 3: repeated members are kept. "X1.XI.VEPUHS" is no
// security, so its last part is cut off and "X1.XI" leads to sector 1.
it.each<[keyof CodeTableLookups, unknown[], number[]]>([
  ['GetSecurityById', [['3', '1']], [3, 1]],
  ['GetSecurityByHsCode', [['00605.XHKG-M', '600519.XSHG']], [3, 1]],
  ['GetSecurityByGilCode', [['399001.CNI']], [4]],
  ['GetSecurityByHsexchangecode', ['XSHE'], [2, 4]],
  ['GetSecurityByLikeTradingCode', ['605', [], 1], [2]],
  ['GetSecurityBySectorId', ['1'], [1, 3]],
  ['GetAllChildSecurityById', [1], [1, 2, 3, 1, 3]],
  ['GetChildSectorById', [[1]], [2, 4]],
  ['GetSectorById', [[4, '2']], [4, 2]],
  ['GetSectorByBlockcode', [['X1.XI']], [1]],
  ['GetSectorByName', ['%_'], [4]],
  ['GetIndexConstituentStock', ['', 1110002010057], [1, 3]],
  ['GetIndexConstituentStock', ['', 77], []],
  ['GetIndexConstituentStock', ['399001.XSHE'], [2]],
  ['GetIndexConstituentStock', ['X1.XI.VEPUHS'], [1, 2, 3, 1, 3]],
  ['GetIndexConstituentStock', ['X2.XI.VEPUHS'], []],
])('answers %s of %j, and nothing without arguments', (name, values, found) => {
  const ask = find[name] as (...values: unknown[]) => { secuid?: number; sectornum?: number }[]
  // Rows of sectors have no `secuid`, so their own number is compared.
  expect(ask(...values).map((row) => row.secuid ?? row.sectornum)).toEqual(found)
  expect(ask()).toEqual([])
})

it('lists the sectors below one, each after its own, even where they go in a circle', () => {
  // Sector 1 now hangs from 3, which hangs from 2, which hangs from 1. The way down stops at 3,
  // since 1 is already on the path.
  store(file('Sector', [sector(1, 3)]))
  const [top] = find.GetAllChildSectorById(1)
  expect(top!.children.map(({ sectornum }) => sectornum)).toEqual([3, 2, 4])
})
