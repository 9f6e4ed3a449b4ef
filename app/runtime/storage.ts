import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { isRecord, type Live } from '@/contract/kinds'
import { mergeRecords } from '@/contract/parseRecord'
import type { Storage } from '@/contract/services/runtime'
import { live } from './bridge/members'
import { trigger } from './bus'
import { userDataFolder } from './folders'

type Values = Record<string, string>

const errorCode = (error: unknown) => (error as NodeJS.ErrnoException).code

function parse(text: string): Values {
  const values: unknown = JSON.parse(text)
  if (!isRecord(values)) throw new SyntaxError('not a store')
  // No key has a meaning of its own here.
  const texts = Object.create(null) as Values
  // Values that are no texts were written by another hand; readers parse what they get.
  for (const [key, value] of Object.entries(values))
    if (value !== null) texts[key] = typeof value === 'string' ? value : JSON.stringify(value)
  return texts
}

/** The version before the last write, for a file that a crash has torn. */
const versionBefore = (path: string) => `${path}.before`

/** Whoever wants to know what was in a torn file finds it aside. */
const damagedVersion = (path: string) => `${path}.damaged`

const readValues = (path: string) => parse(readFileSync(path, 'utf8'))

/** Answers where the file is now: a disk that takes nothing leaves it in its place. */
function move(from: string, to: string) {
  try {
    renameSync(from, to)
    return to
  } catch {
    return from
  }
}

function load(path: string): Values {
  try {
    return readValues(path)
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') move(path, damagedVersion(path))
    // No write was cut short, so somebody has deleted the store, and wants nothing of it back.
    else if (!existsSync(`${path}.new`)) forgetEarlierVersions(path)
  }
  try {
    return readValues(move(versionBefore(path), path))
  } catch {
    return Object.create(null) as Values
  }
}

function forgetEarlierVersions(path: string) {
  for (const earlier of [versionBefore(path), damagedVersion(path)])
    rmSync(earlier, { force: true })
}

function write(path: string, values: Values) {
  mkdirSync(dirname(path), { recursive: true })
  // Unless it is on the disk before it gets its name, a power cut can leave an empty file, and one before it.
  writeFileSync(`${path}.new`, JSON.stringify(values, null, 4), { mode: 0o600, flush: true })
  try {
    renameSync(path, versionBefore(path))
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error
  }
  renameSync(`${path}.new`, path)
}

/** Stores that the disk has refused, and that exist in memory alone. */
const unsaved = new Set<string>()

/** The main window tells the user of a refusal, for as long as there is one. */
function save(path: string, values: Values) {
  try {
    write(path, values)
    if (unsaved.delete(path) && !unsaved.size) trigger('storage/refused', '')
  } catch (error) {
    unsaved.add(path)
    trigger('storage/refused', String(error))
    throw error
  }
}

interface Store {
  service: Live<Storage>
  /** The main process may look without waiting. */
  read(key: string): string | undefined
}

function createStore(path: string): Store {
  let cached: Values | undefined
  const values = () => (cached ??= load(path))
  const read = (key: string) => values()[key]

  const service: Storage = {
    async set(key, value) {
      values()[String(key)] = String(value)
      save(path, values())
    },
    merge: (key, members) => service.set(key, mergeRecords(read(key), members)),
    get: async (key) => read(key),
    empty: async (key) => void (values()[String(key)] = ''),
    async clear() {
      cached = Object.create(null) as Values
      save(path, cached)
      forgetEarlierVersions(path)
    },
    getAll: async () => values(),
    getStoragePath: async () => path,
  }
  return { service: live(service), read }
}

const stores = new Map<string, Store>()

/** The one store of a file: two of them would overwrite each other's keys. */
function openStore(path: string) {
  const store = stores.get(path) ?? createStore(path)
  stores.set(path, store)
  return store
}

export const openStorage = (path: string) => openStore(path).service

export const STORE_FILE = 'storage.json'

export const { service: storage, read: readStored } = openStore(join(userDataFolder, STORE_FILE))
