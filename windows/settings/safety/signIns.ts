/*
 * Fetches the user's sign-in records and turns them into one entry per platform, with a readable
 * name and time.
 */
import { zuf } from '@/app_shell/zuf'
import { formatDateTwo } from '@/dictionaries/time/dates'

const platforms: Partial<Record<string, string>> = {
  QVPC: 'Windows 终端',
  QVMC: 'macOS 终端',
  QVUS: 'Linux 终端',
  QVKY: '麒麟终端',
  QVWB: '网页版',
  SSO: '单点登录',
}

/** The latest sign-in from each platform. */
export async function loadSignIns() {
  const { status, message, data = [] } = await zuf.api.user.getLoginInfo()
  if (status !== 200) throw new Error(message)
  // Keeps the first record of each name, so the latest one results only if the service lists the
  // newest first. Unknown platforms keep their code, and those without a code share 其他.
  return data
    .map(({ platformType, loginTime }) => ({
      type: platforms[platformType] ?? (platformType || '其他'),
      time: formatDateTwo(loginTime),
    }))
    .filter(({ type }, index, all) => all.findIndex((other) => other.type === type) === index)
}
