export interface SignInRecord {
  /** ISO time. */
  loginTime: string
  platformType: string
}

const HOUR = 3_600_000
const LONGEST = 20

/** Every account has been used on other computers before: so many hours ago, on this platform. */
const earlier = [
  [19.3, 'QVPC'],
  [68.6, 'QVMC'],
  [91.2, 'QVPC'],
  [235.9, 'QVKY'],
] as const

/** The sign-ins of each user, the latest first. */
export function createSignInLog() {
  const logs = new Map<string, SignInRecord[]>()
  const record = (hoursAgo: number, platformType: string): SignInRecord => ({
    loginTime: new Date(Date.now() - hoursAgo * HOUR).toISOString(),
    platformType,
  })
  const first = earlier.map(([hoursAgo, platformType]) => record(hoursAgo, platformType))
  const of = (userId: string) => logs.get(userId) ?? first

  return {
    of,
    add: (userId: string, platformType: string) =>
      void logs.set(userId, [record(0, platformType), ...of(userId)].slice(0, LONGEST)),
  }
}
