import { arithmetic } from './arithmetic'
import { averages } from './averages'
import { conditions } from './conditions'
import { counting } from './counting'
import type { ColumnFunction } from './define'
import { SAR } from './sar'
import { windows } from './windows'

/** Every function that computes a column from columns, by its name in scripts. */
export const columnFunctions: ReadonlyMap<string, ColumnFunction> = new Map(
  Object.entries({
    ...arithmetic,
    ...averages,
    ...windows,
    ...conditions,
    ...counting,
    SAR,
  }),
)
