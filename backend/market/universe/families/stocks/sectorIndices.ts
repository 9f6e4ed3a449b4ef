import { once } from '@/dictionaries/once'
import { unitOf } from '../../../history/closes'
import { FREE_DAYS, listingIndex } from '../../../history/tradedDays'
import { kinds } from '../../../kinds'
import { fraction } from '../../../random'
import type { Part, Security } from '../../../security'
import type { Family, Member } from '../../family'
import { plateFamilies } from '../../indices'
import { isLatecomer } from '../../newShares'

/** Shares count by their free float, funds all alike. */
const weightOf = ({ floating, base }: Security) => floating || 1 / base

/** At its members' usual prices the index stands at its level. Those that come later leave its past as it was. */
export function partsOf(members: Security[], level: number): Part[] {
  const older = members.filter((member) => !isLatecomer(member))
  if (!older.length) return []
  const worth = older.reduce((sum, member) => sum + member.base * weightOf(member), 0)
  const scale = (level * 10 ** kinds.plateIndex.decimals) / worth
  return members.map((member) => ({
    member,
    factor: (weightOf(member) * scale) / unitOf(member),
    joined: member.region >= 0 ? listingIndex(member) + FREE_DAYS - 1 : undefined,
    isLate: isLatecomer(member),
  }))
}

/** Two markets list the same indices of Chinese shares, each under types of its own. */
export const sectorIndices: Family = {
  market: 'XBHS',
  type: 'HY',
  typeNames: { HY: '行业板块', GN: '概念板块', DY: '地域板块', ZJHHY: '证监会行业' },
  kind: 'plateIndex',
  category: 301,
  members({ seed, all }) {
    return plateFamilies.flatMap(
      ({ market, kind, divides, type, hotType, first, step, names, includes }) => {
        const shares = all.filter(divides)
        return names.flatMap((name, position): Member[] => {
          const code = String(first + position * step)
          const base = 900 + fraction(seed, Number(code)) * 3000
          const isMember = (share: Security) => includes(share, position)
          const parts = once(() => partsOf(shares.filter(isMember), base))
          const index = { code, name, base, parts, kind }
          const listed = { ...index, type, market }
          return hotType ? [listed, { ...index, type: hotType }] : [listed]
        })
      },
    )
  },
}
