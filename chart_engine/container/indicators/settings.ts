/*
 * Turns stored indicator parameters into the form that the chart works with: arguments copied into
 * new objects, line styles keyed by name.
 */
import type {
  IndicatorArgument,
  IndicatorParameters,
  LineStyle,
  StoredIndicatorParameters,
} from '../../types'

/** Screens go on editing their lists: what they edit is not yet chosen. */
export const copyArguments = (list: readonly IndicatorArgument[]): IndicatorArgument[] =>
  list.map(({ Name, Value }) => ({ Name, Value }))

/**
 * Only undefined falls back to the empty list; of two styles with one name the later wins.
 */
export const lineStyles = (styles: StoredIndicatorParameters['stylesArgs'] = []) =>
  new Map<string, LineStyle>(
    styles.map(({ name, lineWidth, color }) => [name, { LineWidth: lineWidth, Color: color }]),
  )

export const toParameters = (stored: StoredIndicatorParameters): IndicatorParameters => ({
  Arguments: copyArguments(stored.paramsList),
  LineStyleTable: lineStyles(stored.stylesArgs),
})
