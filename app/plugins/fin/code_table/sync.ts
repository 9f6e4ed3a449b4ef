/*
 * Keeps the code tables in step with the file service. `nextRequest` builds the question from the
 * dates of the last answers, and `storeReply` writes the new rows along with the new dates. Both
 * rely on two entries in Metadata: the version, which marks the database as filled, and the last
 * answers without their rows.
 */
import {
  type CodeTableFile,
  type CodeTableFileReply,
  type CodeTableFileRequest,
  type CodeTableName,
  codeTableNames,
  NO_FILE_DATE,
} from '@/contract/services/codeTable'
import { fileFormats } from './changes'
import type { CodeTableDb } from './CodeTableDb'
import { tables, VERSION } from './schema'

/** The last answer for each table, without its rows. */
type BasicData = { header?: unknown } & { [Name in CodeTableName as `${Name}Data`]?: CodeTableFile }

const property = (db: CodeTableDb, name: string) =>
  db.sql<{ Value: string }>({
    sql: 'SELECT Value FROM Metadata WHERE Property = ?',
    param: [name],
  })[0]?.Value

const basicDataOf = (db: CodeTableDb) => JSON.parse(property(db, 'basic_data') ?? '{}') as BasicData

export const isFilled = (db: CodeTableDb) => property(db, 'version') === VERSION

function reset(db: CodeTableDb) {
  db.log('数据库版本升级，重置开始')
  for (const name of Object.keys(tables)) db.run(`DROP TABLE IF EXISTS ${name}`)
  db.connectDataBase()
  db.log('数据库重置成功')
}

/** What to ask the file service for: everything, or the changes since its last answer. */
export function nextRequest(db: CodeTableDb): CodeTableFileRequest {
  // Must come before the dates are read: old dates would bring only changes for tables that are
  // now empty.
  if (!isFilled(db)) reset(db)
  const stored = basicDataOf(db)
  return {
    FileName: [...codeTableNames],
    FileDate: codeTableNames.map(
      (name) => stored[`${name}Data`]?.attributes.FileDate ?? NO_FILE_DATE,
    ),
    WriteType: 'json',
    Compress: false,
  }
}

function storeFile(db: CodeTableDb, { name, attributes, rows }: CodeTableFile) {
  const format = fileFormats[name]
  const { written, deleted } = format.split(rows)
  db.log(`${name}格式化码表数据成功`)
  // A whole file replaces the table. Its indexes go before the rows are inserted and come back
  // with `createIndex` at the end of `storeReply`.
  if (attributes.IsPatch === 'false') {
    db.log(`码表 - 全量更新数据 - ${name}`)
    db.run(`DELETE FROM ${name}`)
    db.log(`码表 - ${name} - 表删除成功`)
    db.removeIndex(name)
    db.log(`码表 - ${name} - 表索引删除成功`)
  }
  if (written.length) {
    const { columns } = format
    db.log(`${name}插入码表数据开始`)
    db.run(
      `REPLACE INTO ${name} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`,
      written,
    )
    db.log(`${name}插入码表数据结束`)
  }
  // Deleting comes after writing, so a key that is in both lists ends up deleted.
  if (deleted.length) {
    db.log(`${name} -- ${deleted.length}删除码表数据开始`)
    format.delete(db, deleted)
    db.log(`${name} -- ${deleted.length}删除码表数据结束`)
  }
}

/** Stores the rows of an answer together with its dates. Where anything fails, the old rows and dates stay. */
export function storeReply(db: CodeTableDb, { success, header, data }: CodeTableFileReply) {
  if (success !== '1') throw new Error('接口返回success不为1')
  // Starts from the stored answers, so a table that does not come this time keeps its date.
  const basicData: BasicData = { ...basicDataOf(db), header }
  db.inSavepoint(() => {
    // A name becomes part of statements: none but our own gets there.
    for (const file of data.filter(({ name }) => codeTableNames.includes(name))) {
      storeFile(db, file)
      basicData[`${file.name}Data`] = { ...file, rows: [] }
    }
    db.log('存储码表请求信息开始')
    db.run('REPLACE INTO Metadata VALUES (?, ?)', [
      ['basic_data', JSON.stringify(basicData)],
      ['version', VERSION],
    ])
    // Still inside the savepoint, so that a failure here takes the rows and dates back too.
    db.createIndex()
  })
  db.log('存储码表请求信息结束')
  db.log('存储metadata成功')
}
