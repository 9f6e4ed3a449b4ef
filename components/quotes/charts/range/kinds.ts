import type { ChartKind } from '../hub/types'

type Kinds = readonly (ChartKind | '')[]

export const barKinds: Kinds = ['KLINE', 'FUND', 'INTERBANKRATE']
export const historyTickKinds: Kinds = ['FOREIGNHISTORYTICK', 'GOLBALFOREIGNHISTORYTICK']
export const tickChartKinds: Kinds = ['FOREIGNTICK', 'GOLBALFOREIGNTICK', ...historyTickKinds]

/** The user may choose their dates. */
export const rangeToolbarChartKinds: Kinds = [...barKinds, ...historyTickKinds]
