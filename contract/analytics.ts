import type { FetchOptions } from './services/net'

type Properties = Record<string, unknown>

/** An event, that a user has signed in, or the user's profile. */
type RecordType = 'track' | 'track_signup' | 'profile_set'

/** Speaks to the collector of usage analytics. Until it has the address, it sends nothing. */
export function createEventsClient(
  fetch: (url: string, options: FetchOptions) => Promise<unknown>,
) {
  let address = ''
  return {
    setCollector: (url: string) => void (address = url),
    /** `members` stand in the record itself, beside its properties. */
    async send(
      type: RecordType,
      id: string,
      properties: Properties = {},
      members: Properties = {},
    ) {
      if (!address) return
      await fetch(address, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ type, distinct_id: id, time: Date.now(), properties, ...members }),
      })
    },
  }
}
