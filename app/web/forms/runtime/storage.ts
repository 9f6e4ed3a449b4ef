import { live } from '../../../runtime/bridge/members'
import { mergeRecords } from '@/contract/parseRecord'
import type * as desktop from '../../../runtime/storage'

const prefixOf = (name: string) => `zuf:${name}:`
const APPLICATION = 'application'

/** A store is those entries of the browser's storage that begin with its name. */
export const openStorage: typeof desktop.openStorage = (name) => {
  const prefix = prefixOf(name)
  const entries = () => Object.keys(localStorage).filter((entry) => entry.startsWith(prefix))
  const read = (key: string) => localStorage.getItem(prefix + key) ?? undefined
  const write = (key: string, value: unknown) => localStorage.setItem(prefix + key, String(value))
  return live({
    set: async (key: string, value: unknown) => write(key, value),
    merge: async (key: string, members: string) => write(key, mergeRecords(read(key), members)),
    get: async (key: string) => read(key),
    empty: async (key: string) => localStorage.setItem(prefix + key, ''),
    async clear() {
      for (const entry of entries()) localStorage.removeItem(entry)
    },
    getAll: async () =>
      Object.fromEntries(
        entries().map((entry) => [entry.slice(prefix.length), localStorage.getItem(entry)!]),
      ),
    getStoragePath: async () => name,
  })
}

export const storage: typeof desktop.storage = openStorage(APPLICATION)

export const readStored: typeof desktop.readStored = (key) =>
  localStorage.getItem(prefixOf(APPLICATION) + key) ?? undefined
