import { setImmediate as pause } from 'node:timers/promises'
import type { Market } from './index'
import { isIndex, type Security } from './security'

/** In ms: what is worked out before other answers have their turn. */
const PIECE = 20

/** An index is summed up from its members: with them first, no step is long. */
function* buildInSteps(
  { membersOf, moment, path }: Market,
  securities: Iterable<Security>,
  more?: (security: Security) => unknown,
) {
  for (const security of securities) {
    const { dayIndex } = moment(security)
    if (isIndex(security)) for (const member of membersOf(security)) yield path(member, dayIndex)
    yield path(security, dayIndex)
    yield more?.(security)
  }
}

/** Builds today's path of securities, and what else is wanted of them: other answers go between. */
export async function buildDays(...work: Parameters<typeof buildInSteps>) {
  let until = performance.now() + PIECE
  for (const _ of buildInSteps(...work)) {
    if (performance.now() < until) continue
    await pause()
    until = performance.now() + PIECE
  }
}
