import { storage } from '../../storage/pageStorage'

/** Nothing where the page storage holds no list under the key. */
export function storedList<Entry>(key: string): Entry[] | undefined {
  const list = storage.get(key)
  return Array.isArray(list) ? (list as Entry[]) : undefined
}

/** What the user has arranged by hand does not wait for the storage's next turn. */
export function storeList(key: string, list: readonly unknown[]) {
  storage.set(key, list)
  return storage.storage()
}
