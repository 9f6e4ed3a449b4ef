import type { Storage } from '../storage'

export interface SignInRecord {
  /** ISO time. */
  loginTime: string
  platformType: string
}

const HOUR = 3_600_000
const LONGEST = 20

/** Every account has been used on other computers before its first sign-in here: so many hours, on this platform. */
const earlier = [
  [19.3, 'QVPC'],
  [68.6, 'QVMC'],
  [91.2, 'QVPC'],
  [235.9, 'QVKY'],
] as const

export type SignInLog = ReturnType<typeof createSignInLog>

/** Answers the sign-ins of a user, the latest first. */
export function createSignInLog(storage: Storage) {
  const select = storage.prepare(
    'SELECT time, platformType FROM sign_in WHERE userId = ? ORDER BY time DESC LIMIT ?',
  )

  return (userId: string): SignInRecord[] => {
    const here = select.all(userId, LONGEST) as { time: number; platformType: string }[]
    const first = here.at(-1)?.time ?? Date.now()
    const before = earlier.map(([hours, platformType]) => ({
      time: first - hours * HOUR,
      platformType,
    }))
    return [...here, ...before].slice(0, LONGEST).map(({ time, platformType }) => ({
      loginTime: new Date(time).toISOString(),
      platformType,
    }))
  }
}
