import { storage } from '@/app_shell/storage/pageStorage'

type Marks = Record<string, boolean>

/** Remembers on this computer which users have been shown something. */
export function userMarks(key: string) {
  const read = () => storage.get<Marks>(key) ?? {}
  return {
    has: (userId: string) => !!read()[userId],
    add: (userId: string) => storage.set(key, { ...read(), [userId]: true }),
    remove(userId: string) {
      const { [userId]: _, ...others } = read()
      storage.set(key, others)
    },
  }
}
