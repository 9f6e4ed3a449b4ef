/*
 * Damages or locks real database files in a temporary folder and checks what openStorage then
 * makes of them. Each test has its own folder and path. The helpers open and close the storage on
 * every call, so only the files on disk carry anything from one step to the next.
 */
import { copyFileSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openStorage } from './storage'

let folder: string
let path: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'records-'))
  path = join(folder, 'backend.sqlite')
  // Putting a damaged file aside is reported here, which would otherwise fill the output of the
  // tests.
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})
afterEach(() => rmSync(folder, { recursive: true }))

const contacts = () => {
  const storage = openStorage(path)
  try {
    return storage.prepare('SELECT contact FROM contact').all()
  } finally {
    storage.close()
  }
}

function fill() {
  const storage = openStorage(path)
  const mail = `WITH RECURSIVE user (id) AS (SELECT 1 UNION SELECT id + 1 FROM user WHERE id < 500)
    INSERT INTO contact SELECT id, 'mail', id || '@b.example' FROM user`
  storage.exec(mail)
  // A change that still stands beside the file would mend it.
  storage.pragma('wal_checkpoint(TRUNCATE)')
  storage.close()
}

it.each([
  ['begins with something else', 0, 20],
  ['has a hole further on', 9_000, 60_000],
])('puts a file aside that %s', (_, from, to) => {
  fill()
  expect(contacts()).toHaveLength(500)
  // The first 20 bytes cover SQLite's file signature, so that file no longer counts as a database.
  // The second case leaves the header whole, and the damage shows only once pages are read. The
  // file must reach 60,000 bytes, as fill throws beyond the end of a buffer.
  const damaged = readFileSync(path).fill(7, from, to)
  writeFileSync(path, damaged)
  expect(contacts()).toEqual([])
  expect(readFileSync(`${path}.damaged`)).toEqual(damaged)
})

it('loses only the latest changes with a damaged log', () => {
  const storage = openStorage(path)
  const insert = storage.prepare("INSERT INTO contact VALUES (?, 'mail', '')")
  // Each insert is a transaction of its own, so the log passes its checkpoint limit many times on
  // the way, and most rows already stand in the main file.
  for (let id = 1; id <= 200; id++) insert.run(String(id))
  storage.close()
  // Another file is opened, as this process still knows what stands in the log of the first.
  const later = join(folder, 'later.sqlite')
  copyFileSync(path, later)
  writeFileSync(`${later}-wal`, readFileSync(`${path}-wal`).fill(0))
  path = later
  expect(contacts().length).toBeGreaterThan(150)
})

it('leaves a file alone that somebody else has locked', () => {
  const other = new Database(path)
  // The open transaction holds its lock until this connection is closed.
  other.exec('CREATE TABLE theirs (one); BEGIN EXCLUSIVE')
  expect(() => openStorage(path)).toThrow('locked')
  expect(existsSync(`${path}.damaged`)).toBe(false)
  other.close()
})
