/*
 * Turns the custom lines of an axis option into coordinate entries that share the grid's look.
 * Entries of type 1 carry their own values and go through `fixedLines`; type 0 marks the latest
 * price and goes through `latestPriceLines`. Both put the text on one side only and build on
 * `gridLine`, overriding just what differs.
 */
import type { CoordinateInfo, CustomLine } from '../types'
import { gridLine } from './axisSplitOperator'

const onSide = (line: CustomLine, text: string): CoordinateInfo['Message'] =>
  line.Position === 'left' ? [text, null] : [null, text]

/**
 * Only an explicit false gives -1; a missing `IsShowLine` counts as shown. The entry and its text
 * are made either way.
 */
const lineType = (line: CustomLine) => (line.IsShowLine === false ? -1 : 2)

/** The fixed lines that an option asks for. `yClose` serves those given as a change. */
export function fixedLines(
  custom: readonly CustomLine[],
  decimals: number,
  yClose?: number,
): CoordinateInfo[] {
  const lines: CoordinateInfo[] = []
  for (const line of custom) {
    if (line.Type !== 1) continue
    for (const { Value, Increase, Text, TextColor, Color } of line.Data ?? []) {
      // `Increase` is a fraction and wins over `Value`: with a `yClose` of 10, 0.05 gives 10.5.
      // Without `yClose` the result is NaN and the next line drops the entry.
      const value = Increase === undefined ? Value : (yClose ?? NaN) * (1 + Increase)
      if (value === undefined || isNaN(value)) continue
      // Spreading an undefined colour adds nothing, so the grid's colours stay where the option
      // names none.
      lines.push(
        gridLine(value, onSide(line, Text ?? value.toFixed(decimals)), {
          Type: 1,
          LineType: lineType(line),
          ...(TextColor && { TextColor }),
          ...(Color && { LineColor: Color }),
        }),
      )
    }
  }
  return lines
}

export interface LatestPriceStyle {
  TextColor: string
  UpBarColor: string
  DownBarColor: string
  UnchagneBarColor: string
}

/** The line at the latest price, coloured by its side of the previous close. */
export function latestPriceLines(
  custom: readonly CustomLine[],
  price: number | undefined,
  yClose: number | undefined,
  decimals: number,
  look: LatestPriceStyle,
): CoordinateInfo[] {
  // NaN has to be ruled out here: both comparisons below would be false for it, and it would pass
  // as an unchanged price.
  if (price === undefined || yClose === undefined || isNaN(price) || isNaN(yClose)) return []
  const color =
    price > yClose ? look.UpBarColor : price < yClose ? look.DownBarColor : look.UnchagneBarColor
  return custom
    .filter(({ Type }) => Type === 0)
    .map((line) =>
      gridLine(price, onSide(line, price.toFixed(decimals)), {
        Type: 0,
        TextColor: look.TextColor,
        LineColor: color,
        LineType: lineType(line),
      }),
    )
}
