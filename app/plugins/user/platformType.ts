import { os } from '../../runtime/os'

type PlatformType = 'win' | 'darwin' | 'linux' | 'kylin' | ''

const codes: Record<Exclude<PlatformType, ''>, string> = {
  win: 'QVPC',
  darwin: 'QVMC',
  linux: 'QVUS',
  kylin: 'QVKY',
}

const bySystem: Partial<Record<string, PlatformType>> = { darwin: 'darwin', linux: 'linux' }

let current: PlatformType = ''

/** Pages tell the edition at their start; until then the account calls name no platform. */
export async function setmacenv(variant: string | null) {
  current = variant === 'kylin' ? 'kylin' : (bySystem[os.getSystemInfo().platform] ?? 'win')
}

/** The client platform as the services know it. */
export const platformCode = () => (current ? codes[current] : undefined)
