import { createEventsClient } from '@/contract/analytics'
import { zuf } from '@/app_shell/zuf'
import { nowText } from '@/dictionaries/time/dates'
import { edition } from '../edition'

const USER_ID = 'sa_userId'
const NOTHING = '暂无数据'

/** At least the user's id, and whatever is known besides. */
export interface AnalyticsProfile {
  id: string
  userName?: string
  department?: string
  [member: string]: unknown
}

const { send, setCollector } = createEventsClient((url, options) => zuf.api.net.fetch(url, options))

let userId = localStorage.getItem(USER_ID) ?? ''

/** What the collector wants to find in the profile as well as in the sign-in event. */
export const describeProfile = ({ id, userName, department }: AnalyticsProfile) => ({
  login_clientversion: edition.label,
  userId: id || NOTHING,
  userName: userName || NOTHING,
  login_time: nowText(),
  department: department || NOTHING,
})

/** Tells the collector who uses the terminal; apart from the usage tracking of the main window. */
export const loginAnalytics = {
  init: ({ server_url = edition.collector }: { server_url?: string }) => setCollector(server_url),

  async login(profile: AnalyticsProfile) {
    userId = profile.id
    localStorage.setItem(USER_ID, userId)
    await send('track_signup', userId)
    const description = {
      ...profile,
      distinct_id: userId,
      maskTips: '',
      ...describeProfile(profile),
    }
    await send('profile_set', userId, description).catch((error) =>
      console.warn('设置用户信息失败', error),
    )
  },

  async track({ eventName, ...properties }: { eventName: string; [property: string]: unknown }) {
    if (!userId) return console.warn('用户ID不存在')
    if (!eventName) return console.warn('缺少eventName参数')
    if (eventName === 'terminal_logout') localStorage.removeItem(USER_ID)
    await send('track', userId, properties, { event: eventName })
  },
}
