import { parseRecord } from '@/contract/parseRecord'
import { zuf } from '../zuf'
import { storageKeys } from './storageKeys'

const STORED_AS = 'allStorage'
const WRITE_EVERY = 30_000

async function read(): Promise<[string, unknown][]> {
  const [record, setting] = await Promise.all([
    zuf.api.storage.get(STORED_AS),
    zuf.api.storage.get(storageKeys.setting),
  ])
  return Object.entries({ ...parseRecord(record), [storageKeys.setting]: setting ?? {} })
}

/**
 * Small values that survive a restart, shared by all windows. Reading and writing touch only memory: what has changed
 * goes to the main process now and then, and what other windows have changed comes from there.
 */
export class RendererStorage {
  /** What has been set since the last write. */
  private changed = new Set<string>()

  constructor(readonly data: Record<string, unknown>) {}

  get hasSetStorage() {
    return this.changed.size > 0
  }

  /** The held value itself: what changes it in place must `set` it, or nobody writes the change. */
  get<T>(key: string): T | undefined {
    return this.data[key] as T | undefined
  }

  set(key: string, value: unknown) {
    this.data[key] = value
    this.changed.add(key)
  }

  /** Sets the user's work, such as a drawing: a crash must not take it, so it doesn't wait for the next turn. */
  keep(key: string, value: unknown) {
    this.set(key, value)
    return this.storage()
  }

  /** Writes what has changed to the main process. */
  async storage() {
    if (!this.hasSetStorage) return
    const names = [...this.changed]
    this.changed.clear()
    const members = Object.fromEntries(names.map((name) => [name, this.data[name] ?? null]))
    try {
      await zuf.api.storage.merge(STORED_AS, JSON.stringify(members))
    } catch (error) {
      for (const name of names) this.changed.add(name)
      throw error
    }
  }

  /** Empties the application's store but for this record, which the next write brings back. */
  async clearAllElse() {
    await zuf.api.storage.clear()
    this.changed = new Set(Object.keys(this.data))
  }

  /** Takes what other windows have written; what is set here meanwhile is newer. */
  async catchUp() {
    const before = { ...this.data }
    const unwritten = new Set(this.changed)
    for (const [name, value] of await read()) {
      const isNewerHere = unwritten.has(name) || this.changed.has(name)
      if (!isNewerHere && this.data[name] === before[name]) this.data[name] = value
    }
  }
}

/** This page's storage; there before any component is. */
export let storage: RendererStorage

export async function initStorage() {
  storage = new RendererStorage(Object.fromEntries(await read()))
  setInterval(() => void storage.storage(), WRITE_EVERY)
  // Whoever logs off turns to the desktop first, which then ends this page without a word.
  addEventListener('blur', () => void storage.storage())
  addEventListener('focus', () => void storage.catchUp())
  addEventListener('beforeunload', () => void writeBeforeEnd())
  void zuf.api.platform
    .getWindowById(zuf.id)
    .then((ownWindow) => ownWindow?.on('close', writeBeforeEnd))
  return storage
}

/** The window waits for this before it closes. */
function writeBeforeEnd() {
  void zuf.api.logger.log('页面销毁，持久化存储调用', 'info')
  return storage.storage()
}
