import { zuf } from '../core'

type Properties = Record<string, unknown>

/** The collector's own kinds of records. */
type Kind = 'track' | 'track_signup' | 'profile_set'

let address = ''
const common: Properties = {}

export const setAddress = (url: string) => void (address = url)

export const setCommon = (properties: Properties) => void Object.assign(common, properties)

/** Hands one record to the collector. Usage analytics never fail a user's action. */
export function send(type: Kind, id: string, properties: Properties, members: Properties = {}) {
  if (!address) return
  const record = {
    type,
    distinct_id: id,
    time: Date.now(),
    properties: type === 'track' ? { ...common, ...properties } : properties,
    ...members,
  }
  zuf.net
    .fetch(address, {
      method: 'post',
      headers: { 'Content-Type': 'application/json' },
      data: JSON.stringify(record),
    })
    .catch(() => undefined)
}
