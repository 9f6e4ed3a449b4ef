import { zuf } from '@/app_shell/zuf'

type Properties = Record<string, unknown>

let address = ''

export const setCollector = (url: string) => void (address = url)

/** Hands a record to the collector: an event, the user's profile, or that a user has signed in. */
export async function send(
  type: 'track' | 'track_signup' | 'profile_set',
  userId: string,
  properties: Properties = {},
  event?: string,
) {
  if (!address) return
  const record = { type, event, distinct_id: userId, time: Date.now(), properties }
  await zuf.api.net.fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(record),
  })
}
