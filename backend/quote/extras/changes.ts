import { list } from '../../http/call'
import type { Answer } from '../routes'

/** How many shares lie at each whole per cent of change; a rise of 0.3 belongs to 1. */
export const changeDiagram: Answer = (source, params) => {
  // Terminals keep the bars that they have when they get no group, and so would yesterday's until the opening.
  const counts = new Map([[0, 0]])
  for (const code of list(params, 'en_finance_mic')) {
    for (const security of source.market.universe.ofMarket(code)) {
      if (!security.shares) continue
      const { hasPrice, last, previous } = source.market.quote(security)
      if (!hasPrice) continue
      const change = (last / previous - 1) * 100
      const level = change > 0 ? Math.ceil(change) : Math.floor(change)
      counts.set(level, (counts.get(level) ?? 0) + 1)
    }
  }
  const groups = [...counts].sort(([a], [b]) => a - b)
  return {
    data: {
      market_chg_diagram_grp: groups.map(([chg_level, member_count]) => ({
        chg_level,
        member_count,
      })),
    },
  }
}
