/*
 * Turns logins and events of the application into records and hands them to the events client. The
 * user id and the anonymous id are kept in module variables: login sets the first, an event may
 * bring the second, and later records are sent under them. Input that is not a record is dropped
 * silently, and a failed sending is swallowed.
 */
import { createEventsClient } from '@/contract/analytics'
import { isRecord } from '@/contract/kinds'
import type { AnalyticsService } from '@/contract/services/runtime'
import { settings } from '../settings'
import { logger } from './logger'
import { net } from './net'

/**
 * cleanProfile drops members with these names, comparing case: { name: 'A', time: 1, tags: [] }
 * becomes { name: 'A' }. Event properties do not pass through it.
 */
const reserved = new Set(
  'distinct_id original_id time properties id first_id second_id users events event user_id date datetime'.split(
    ' ',
  ),
)

/** A profile holds plain values under names that the collector takes. */
const cleanProfile = (profile: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(profile).filter(
      ([name, value]) =>
        (typeof value !== 'object' || value === null) &&
        /^[A-Za-z_$][\w$]{0,99}$/.test(name) &&
        !reserved.has(name),
    ),
  )

const client = createEventsClient(net.fetch)
const common: Record<string, unknown> = {}

/** Usage analytics never fail a user's action. */
const send = (...record: Parameters<typeof client.send>) =>
  void client.send(...record).catch(() => undefined)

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
    // An empty server_url counts as none and gives way to the address from the settings.
    if (isRecord(options))
      client.setCollector(options.server_url || settings().testAnalyticsAddress)
  },
  async login(profile) {
    if (!isRecord(profile)) return
    userId = profile.id
    // Ties what was recorded under the anonymous id to the user, so it is sent only if an earlier
    // event brought such an id.
    if (anonymousId) send('track_signup', userId, {}, { original_id: anonymousId })
    send('profile_set', userId, cleanProfile(profile))
  },
  async setCommonProperties(properties) {
    if (isRecord(properties)) Object.assign(common, properties)
  },
  async track(event) {
    if (!isRecord(event)) return
    // Remembered even while a user is known, because a later login needs it for the signup record.
    if (event.anonymousId) anonymousId = event.anonymousId
    else if (!userId) return complainOfNoUser()
    const { eventName, ...properties } = event
    if (!eventName) return void logger.error('缺少eventName参数')
    // The user id goes before the anonymous one, and an event's own property replaces a common one
    // of the same name.
    send('track', userId || anonymousId, { ...common, ...properties }, { event: eventName })
  },
}
