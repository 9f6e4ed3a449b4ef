import { live } from '../../../runtime/bridge/members'
import { mergeRecords } from '@/contract/parseRecord'
import type * as desktop from '../../../runtime/storage'

const prefixOf = (name: string) => `zuf:${name}:`
const APPLICATION = 'application'

/** Each tab has a sign-in of its own: of two, one would end the other's, or come back as its user. */
const signIn = ['USER_INFO_WEB', 'appToken', 'appTokenAi'].map((key) => prefixOf(APPLICATION) + key)

const read = (entry: string) =>
  sessionStorage.getItem(entry) ?? localStorage.getItem(entry) ?? undefined

/** A new tab begins with the latest sign-in. Whatever becomes of an older one leaves it alone. */
function write(entry: string, value: string) {
  const own = read(entry)
  const isLatest = own === (localStorage.getItem(entry) ?? undefined)
  if (signIn.includes(entry)) sessionStorage.setItem(entry, value)
  if (isLatest || (value && !own)) localStorage.setItem(entry, value)
}

/** A store is those entries of the browser's storage that begin with its name. */
export const openStorage: typeof desktop.openStorage = (name) => {
  const prefix = prefixOf(name)
  const entries = () => Object.keys(localStorage).filter((entry) => entry.startsWith(prefix))
  const get = (key: string) => read(prefix + key)
  const set = (key: string, value: unknown) => write(prefix + key, String(value))
  return live({
    set: async (key: string, value: unknown) => set(key, value),
    merge: async (key: string, members: string) => set(key, mergeRecords(get(key), members)),
    get: async (key: string) => get(key),
    empty: async (key: string) => set(key, ''),
    async clear() {
      for (const entry of entries())
        if (signIn.includes(entry)) write(entry, '')
        else localStorage.removeItem(entry)
    },
    getAll: async () =>
      Object.fromEntries(entries().map((entry) => [entry.slice(prefix.length), read(entry)!])),
    getStoragePath: async () => name,
  })
}

export const storage: typeof desktop.storage = openStorage(APPLICATION)

export const readStored: typeof desktop.readStored = (key) => read(prefixOf(APPLICATION) + key)
