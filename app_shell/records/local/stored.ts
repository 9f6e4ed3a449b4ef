import { storage } from '../../storage/pageStorage'

/** Nothing where the page storage holds no list under the key. */
export function storedList<Entry>(key: string): Entry[] | undefined {
  const list = storage.get(key)
  return Array.isArray(list) ? (list as Entry[]) : undefined
}
