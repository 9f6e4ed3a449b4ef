import { unitOf } from '../history/closes'
import { isSettledOnMean, type Security } from '../security'
import type { Moment } from '../time/moments'
import {
  createPathBuilder,
  passingMember,
  passingPath,
  type DayPath,
  type PathBuilder,
  type PathSurroundings,
} from './paths'

/** Whether a security's price follows from no other. */
const isOwn = ({ pricing, parts }: Security) => !pricing && !parts

const keyOfDay = (security: Security, dayIndex: number) => security.index * 8192 + dayIndex

/** What a whole day's deals have cost on the mean, or its price on a day without any. */
function meanOfPath(security: Security, { prices, volumes, turnovers }: DayPath): number {
  const end = prices.length - 1
  if (!volumes[end]) return prices[end]!
  return Math.round((turnovers[end]! / volumes[end]! / security.kind.multiplier) * unitOf(security))
}

/** Every security keeps its latest day; of other days only some are held. */
export function createHeldPaths(
  surroundings: Omit<PathSurroundings, 'pathOf' | 'partOf'>,
  moment: (security: Security) => Moment,
) {
  const today: { dayIndex: number; path: DayPath; revision: number }[] = []
  const others = new Map<number, DayPath>()
  /** Mean prices of days, which outlast their paths: contracts are settled on them. */
  const means = new Map<number, number>()
  let revision = 0

  const partOf = (member: Security, dayIndex: number) =>
    isOwn(member) && dayIndex !== moment(member).dayIndex
      ? passingMember(buildPath, member, dayIndex)
      : path(member, dayIndex)
  const build = createPathBuilder({ ...surroundings, pathOf: path, partOf })
  const buildPath: PathBuilder = (security, dayIndex, into) => {
    const day = build(security, dayIndex, into)
    if (isSettledOnMean(security))
      means.set(keyOfDay(security, dayIndex), meanOfPath(security, day))
    return day
  }

  function otherPath(security: Security, dayIndex: number): DayPath {
    const key = keyOfDay(security, dayIndex)
    let held = others.get(key)
    if (!held) {
      held = buildPath(security, dayIndex)
      if (others.size >= 600) others.delete(others.keys().next().value!)
      others.set(key, held)
    }
    return held
  }

  function path(security: Security, dayIndex: number): DayPath {
    const held = today[security.index]
    if (held?.dayIndex === dayIndex && (isOwn(security) || held.revision === revision))
      return held.path
    if (dayIndex !== moment(security).dayIndex) return otherPath(security, dayIndex)
    const fresh = buildPath(security, dayIndex)
    today[security.index] = { dayIndex, path: fresh, revision }
    return fresh
  }

  return {
    path,
    buildPath,
    meanOfDay(security: Security, dayIndex: number): number {
      const key = keyOfDay(security, dayIndex)
      if (!means.has(key)) passingPath(buildPath, security, dayIndex)
      return means.get(key)!
    },
    /** Grows with every price that is set: what was computed before may no longer hold. */
    revision: () => revision,
    revise() {
      revision++
      others.clear()
      means.clear()
    },
  }
}
