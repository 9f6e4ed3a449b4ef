import { rmSync } from 'node:fs'
import Database from 'libsql'
import type { CodeTableName } from '@/contract/services/codeTable'
import { indexes, tables } from './schema'

export type Log = (line: string, level?: 'info' | 'error') => void

interface Statement {
  sql: string
  param?: unknown[]
}

const LOGGED_LENGTH = 1_000

const isDamage = (error: unknown) =>
  error instanceof Database.SqliteError && /^SQLITE_(NOTADB|CORRUPT)/.test(error.code)

/** A truth value, which a damaged row can bring, would make the library end the whole terminal. */
function checked(values: readonly unknown[]) {
  if (values.some((value) => typeof value === 'boolean'))
    throw new TypeError('A column holds no truth values')
  return values
}

/**
 * The code table's file. Every call is over when it returns, and one thread makes them all: no reader can see a sync
 * half-way. What changes the file throws when it fails.
 */
export class CodeTableDb {
  private connection?: Database.Database
  private isDamaged = false

  constructor(
    private readonly path: string,
    readonly log: Log,
  ) {}

  /** Opens the database, in place of the connection before. */
  connectDataBase() {
    this.log(`dbPath:${this.path}`)
    this.linkDataBase(this.path)
    this.createTable()
    this.addIndex('Metadata_Property', 'Metadata', 'Property', true)
    return '数据库完成初始化'
  }

  private linkDataBase(path: string) {
    this.connection?.close()
    this.connection = undefined
    // All that it held comes again with the next sync, which would otherwise fail for ever.
    if (this.isDamaged) rmSync(this.path, { force: true })
    this.isDamaged = false
    this.connection = this.logging('连接数据库', () => new Database(path))
    this.log('数据库连接成功')
  }

  private createTable() {
    this.logging('创建表', () => {
      for (const [name, columns] of Object.entries(tables))
        this.open.exec(`CREATE TABLE IF NOT EXISTS ${name} (${columns})`)
    })
    this.log('表创建成功')
  }

  private addIndex(name: string, table: string, column: string, unique = false) {
    const sql = `CREATE ${unique ? 'UNIQUE' : ''} INDEX IF NOT EXISTS ${name} ON ${table} (${column})`
    this.logging(`创建索引${name}`, () => this.open.exec(sql))
    this.log(`创建索引${name}成功`)
  }

  createIndex() {
    for (const [table, column, unique] of indexes)
      this.addIndex(`${table}_${column}`, table, column, unique)
    this.log('索引创建成功')
  }

  private deleteIndex(name: string) {
    this.logging(`删除索引${name}`, () => this.open.exec(`DROP INDEX IF EXISTS ${name}`))
  }

  removeIndex(ofTable: CodeTableName) {
    for (const [table, column] of indexes)
      if (table === ofTable) this.deleteIndex(`${table}_${column}`)
  }

  /** The rows of a question; one that fails is logged and finds none. */
  sql<Row>({ sql, param = [] }: Statement): Row[] {
    const { open } = this
    try {
      return this.logging(sql, () => open.prepare(sql).all(checked(param)) as Row[])
    } catch {
      return []
    }
  }

  /** Runs a statement once for each list of values. */
  run(sql: string, lists: readonly unknown[][] = [[]]) {
    this.logging(sql, () => {
      const statement = this.open.prepare(sql)
      for (const values of lists) statement.run(checked(values))
    })
  }

  /** All of the work is stored, or nothing of it. */
  inSavepoint(work: () => void) {
    const { open } = this
    this.logging('开启事务报错', () => open.exec('SAVEPOINT SPT1'))
    try {
      work()
      this.logging('提交事务报错', () => open.exec('RELEASE SPT1'))
    } finally {
      if (open.inTransaction) open.exec('ROLLBACK')
    }
  }

  private get open() {
    if (!this.connection) this.connectDataBase()
    return this.connection!
  }

  private logging<Result>(what: string, work: () => Result) {
    try {
      return work()
    } catch (error) {
      this.isDamaged ||= isDamage(error)
      this.log(`${what.slice(0, LOGGED_LENGTH)} -- ${String(error)}`, 'error')
      throw error
    }
  }
}
