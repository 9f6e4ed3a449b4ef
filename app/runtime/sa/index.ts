/*
 * Keeps track of who is using the application and passes logins and events to the client module as
 * collector records. The ids live here, while the collector's address and the common properties
 * live in the client. The client drops records as long as it has no address, so init has to come
 * before anything that should arrive.
 */
import type { AnalyticsService } from '@/contract/services/runtime'
import { settings } from '../../settings'
import { logger } from '../logger'
import { send, setAddress, setCommon } from './client'

const reserved = new Set(
  'distinct_id original_id time properties id first_id second_id users events event user_id date datetime'.split(
    ' ',
  ),
)

/** A profile holds plain values under names that the collector takes. */
export const cleanProfile = (profile: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(profile).filter(
      ([name, value]) =>
        (typeof value !== 'object' || value === null) &&
        /^[A-Za-z_$][\w$]{0,99}$/.test(name) &&
        !reserved.has(name),
    ),
  )

/**
 * Arrays are refused too, although typeof calls them objects.
 */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Both ids are held in memory only; after a restart, events need a login or an anonymousId again.
 */
let userId = ''
let anonymousId = ''
let complained = false

/** Once a run: without a user, every event of every view would say the same. */
function complainOfNoUser() {
  if (!complained) void logger.info('匿名ID和用户ID均不存在')
  complained = true
}

export const sa: AnalyticsService = {
  async init(options) {
    if (isRecord(options)) setAddress(options.server_url || settings().testAnalyticsAddress)
  },
  async login(profile) {
    if (!isRecord(profile)) return
    userId = profile.id
    // Goes out before the profile, and is skipped when no event has named an anonymous id yet.
    if (anonymousId) send('track_signup', userId, {}, { original_id: anonymousId })
    send('profile_set', userId, cleanProfile(profile))
  },
  async setCommonProperties(properties) {
    if (isRecord(properties)) setCommon(properties)
  },
  async track(event) {
    if (!isRecord(event)) return
    // An event without an anonymousId is still sent if a user has logged in or an earlier event
    // brought an id along with a user.
    if (event.anonymousId) anonymousId = event.anonymousId
    else if (!userId) return complainOfNoUser()
    const { eventName, ...properties } = event
    if (!eventName) return void logger.error('缺少eventName参数')
    send('track', userId || anonymousId, properties, { event: eventName })
  },
}
