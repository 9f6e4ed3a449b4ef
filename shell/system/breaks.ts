import { networkInterfaces } from 'node:os'

const BEAT = 2_000
/** A busy process misses some beats, too. What has not slept for longer still has its connections. */
const SHORTEST_SLEEP = 20_000

/** Where connections to other machines begin. Those of IPv6 are also changed for privacy, while their network stays. */
const ownAddresses = () =>
  Object.values(networkInterfaces()).flatMap((addresses = []) =>
    addresses.flatMap(({ address, family, internal }) =>
      family === 'IPv4' && !internal ? address : [],
    ),
  )

/**
 * Calls back when connections have died and nobody was told: the computer has slept, when timers stand still but not the
 * time of day, or it has left a network, such as by a cable that was pulled.
 */
export function watchBreaks(onBreak: () => void) {
  let last = Date.now()
  let known = ownAddresses()
  setInterval(() => {
    const [now, present] = [Date.now(), ownAddresses()]
    const hasLeft = known.some((address) => !present.includes(address))
    if (hasLeft || now - last > SHORTEST_SLEEP) onBreak()
    last = now
    known = present
  }, BEAT).unref()
}
