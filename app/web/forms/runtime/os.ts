/*
 * Describes the system as far as a browser tells it; platform and time zone are worked out once,
 * when the module loads.
 */
import type { SystemInfo } from '@/contract/services/runtime'
import { known } from '../../../runtime/bridge/members'
import type * as desktop from '../../../runtime/os'
import { timezoneText } from '../../../runtime/timezone'

const { userAgent } = navigator

/**
 * An agent that names neither Mac nor Windows, such as Android's, gives `linux`.
 */
const [getSystemInfo] = known<SystemInfo>({
  platform: userAgent.includes('Mac')
    ? 'darwin'
    : userAgent.includes('Windows')
      ? 'win32'
      : 'linux',
  timezone: timezoneText(new Date().getTimezoneOffset()),
  // A browser tells neither release nor address.
  release: '',
  mac: '',
})

export const os: typeof desktop.os = {
  getSystemInfo,
  getDiskInfo: async () => [],
  isTest: async () => false,
}
