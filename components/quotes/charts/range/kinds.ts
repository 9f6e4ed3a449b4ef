/*
 * Lists chart kinds in groups that build on one another: a kind added to `historyTickKinds` also
 * joins `tickChartKinds` and `rangeToolbarChartKinds`.
 */
import type { ChartKind } from '../hub/types'

type Kinds = readonly (ChartKind | '')[]

export const barKinds: Kinds = ['KLINE', 'FUND', 'INTERBANKRATE']
export const historyTickKinds: Kinds = ['FOREIGNHISTORYTICK', 'GOLBALFOREIGNHISTORYTICK']
export const tickChartKinds: Kinds = ['FOREIGNTICK', 'GOLBALFOREIGNTICK', ...historyTickKinds]

/** Charts whose dates the user may choose. */
export const rangeToolbarChartKinds: Kinds = [...barKinds, ...historyTickKinds]
