import { inPieces } from './inPieces'
import type { Market } from './index'
import { isIndex, type Security } from './security'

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
export const buildDays = (...work: Parameters<typeof buildInSteps>) =>
  inPieces(buildInSteps(...work))
