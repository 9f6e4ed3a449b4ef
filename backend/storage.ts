import { existsSync, mkdirSync, renameSync } from 'node:fs'
import { dirname } from 'node:path'
import Database from 'libsql'

export type Storage = Database.Database

/** A file that is locked, or a disk that is full, is no damage. */
const isDamage = (error: unknown) =>
  error instanceof Database.SqliteError && /^SQLITE_(NOTADB|CORRUPT)/.test(error.code)

/**
 * The back end's only file: user records, sign-ins, changed passwords and contacts, the service's key, the market's time
 * and the names of what users have watched. Without a path it lives in memory.
 */
export function openStorage(path?: string): Storage {
  if (!path) return open(':memory:')
  mkdirSync(dirname(path), { recursive: true })
  try {
    return open(path)
  } catch (error) {
    if (!isDamage(error)) throw error
    // Nobody could sign in any more. Whoever wants to know what was in it finds it aside.
    for (const end of ['', '-wal', '-shm'])
      if (existsSync(path + end)) renameSync(path + end, `${path}.damaged${end}`)
    console.error(`The records in ${path} are damaged: they stand aside, and new ones begin`)
    return open(path)
  }
}

function open(path: string): Storage {
  const storage = new Database(path)
  try {
    prepare(storage)
  } catch (error) {
    storage.close()
    throw error
  }
  return storage
}

function prepare(storage: Storage) {
  storage.pragma('journal_mode = WAL')
  // After so many pages, changes go from the log into the file itself: a damaged log costs the latest of them alone.
  storage.pragma('wal_autocheckpoint = 16')
  const [found] = storage.pragma('quick_check(1)') as { quick_check: string }[]
  if (found?.quick_check !== 'ok')
    throw new Database.SqliteError(found?.quick_check ?? '', 'SQLITE_CORRUPT')
  storage.exec(`
    CREATE TABLE IF NOT EXISTS record (
      id TEXT PRIMARY KEY, ucode TEXT NOT NULL, pid TEXT NOT NULL, name TEXT NOT NULL DEFAULT '',
      value TEXT NOT NULL DEFAULT '', sort INTEGER NOT NULL DEFAULT 0, state INTEGER NOT NULL DEFAULT 1
    );
    CREATE INDEX IF NOT EXISTS record_owner ON record (ucode, pid);
    CREATE TABLE IF NOT EXISTS token (
      hash TEXT PRIMARY KEY, kind TEXT NOT NULL, session TEXT NOT NULL, userId TEXT NOT NULL,
      expires INTEGER NOT NULL, ended INTEGER NOT NULL DEFAULT 0
    );
    CREATE TABLE IF NOT EXISTS sign_in (
      session TEXT PRIMARY KEY, userId TEXT NOT NULL, platformType TEXT NOT NULL,
      isShared INTEGER NOT NULL, time INTEGER NOT NULL
    );
    CREATE TABLE IF NOT EXISTS password (userId TEXT PRIMARY KEY, salt BLOB NOT NULL, hash BLOB NOT NULL);
    CREATE TABLE IF NOT EXISTS contact (
      userId TEXT NOT NULL, kind TEXT NOT NULL, contact TEXT NOT NULL, PRIMARY KEY (userId, kind)
    );
    CREATE TABLE IF NOT EXISTS service_key (pem TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS market_time (date INTEGER PRIMARY KEY, time INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS listing (id TEXT PRIMARY KEY, listed TEXT NOT NULL);
  `)
}
