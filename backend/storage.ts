import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import Database from 'libsql'

export type Storage = Database.Database

/** The back end's only file: user records, sign-ins, changed passwords and contacts. Without a path it lives in memory. */
export function openStorage(path?: string): Storage {
  if (path) mkdirSync(dirname(path), { recursive: true })
  const storage = new Database(path ?? ':memory:')
  storage.pragma('journal_mode = WAL')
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
    CREATE TABLE IF NOT EXISTS password (userId TEXT PRIMARY KEY, salt BLOB NOT NULL, hash BLOB NOT NULL);
    CREATE TABLE IF NOT EXISTS contact (
      userId TEXT NOT NULL, kind TEXT NOT NULL, contact TEXT NOT NULL, PRIMARY KEY (userId, kind)
    );
  `)
  return storage
}
