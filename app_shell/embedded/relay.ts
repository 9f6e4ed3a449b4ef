import { logFailure } from '../utils/logFailure'
import { zuf } from '../zuf'

type Subscribe = (keys: string[]) => Promise<Record<string, number>>

/** Live quotes for somebody outside the terminal: each list of securities takes the place of the one before. */
export function createRelay(subscribe: Subscribe) {
  let last: Promise<Record<string, number>> = Promise.resolve({})
  return (keys: string[]) => {
    last = last
      .then((slots) => {
        const data = Object.entries(slots).map(([code, subId]) => ({ code, subId }))
        if (data.length) zuf.api.fin.unSubscribe({ data })
        return keys.length ? subscribe(keys) : {}
      })
      .catch((error) => {
        logFailure('Quotes are not passed on', error)
        return {}
      })
  }
}
