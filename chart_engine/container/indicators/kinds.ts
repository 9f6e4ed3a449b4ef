import type { WindowIndicator } from '../../types'

const VOLUMES = new Set(['VOL', 'AMO', 'TUR'])
const OPEN_INTEREST = new Set(['CJL', 'CJL2'])

/** Volume, amount and turnover have a window of their own. */
export const isFixedIndicator = (indicator?: { Name: string }) =>
  indicator !== undefined && VOLUMES.has(indicator.Name)

/** The open interest is shown as it is: it has neither parameters nor a way to be read. */
export const isSettable = (indicator?: WindowIndicator): indicator is WindowIndicator =>
  indicator !== undefined && !OPEN_INTEREST.has(indicator.Name)

/** Whether the user can put the indicator into a window. */
export const isChoice = (indicator?: WindowIndicator): indicator is WindowIndicator =>
  isSettable(indicator) && !isFixedIndicator(indicator)
