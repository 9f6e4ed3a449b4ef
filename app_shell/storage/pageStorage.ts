import { zuf } from '../zuf'
import { parseRecord } from './parseRecord'
import { storageKeys } from './storageKeys'

const STORED_AS = 'allStorage'
const WRITE_EVERY = 30_000

/**
 * Small values that survive a restart. Reading and writing touch only memory; the whole record goes to the
 * main process now and then.
 */
export class RendererStorage {
  /** Something has changed since the last write. */
  hasSetStorage = false

  constructor(readonly data: Record<string, unknown>) {}

  /** The held value itself: what changes it in place must `set` it, or nobody writes the change. */
  get<T>(key: string): T | undefined {
    return this.data[key] as T | undefined
  }

  set(key: string, value: unknown) {
    this.data[key] = value
    this.hasSetStorage = true
  }

  /** Writes the record to the main process, if it has changed. */
  async storage() {
    if (!this.hasSetStorage) return
    this.hasSetStorage = false
    try {
      await zuf.api.storage.set(STORED_AS, JSON.stringify(this.data))
    } catch (error) {
      this.hasSetStorage = true
      throw error
    }
  }
}

/** This page's storage; there before any component is. */
export let storage: RendererStorage

export async function initStorage() {
  const [record, setting] = await Promise.all([
    zuf.api.storage.get(STORED_AS),
    zuf.api.storage.get(storageKeys.setting),
  ])
  storage = new RendererStorage({
    ...parseRecord(record),
    [storageKeys.setting]: setting ?? {},
  })
  setInterval(() => void storage.storage(), WRITE_EVERY)
  // Whoever logs off turns to the desktop first, which then ends this page without a word.
  addEventListener('blur', () => void storage.storage())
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
