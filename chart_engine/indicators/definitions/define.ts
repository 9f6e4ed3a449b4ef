/*
 * Turns a compact notation into indicator definitions: the argument text becomes names with
 * numbers, and the statements become one script, a line each.
 */
import type { IndicatorArgument, IndicatorDefinition } from '../../types/indicator'

type Details = Omit<Partial<IndicatorDefinition>, 'Args' | 'Script'>

/** Arguments are written as "N 20, M 2". */
export function readArguments(text: string): IndicatorArgument[] {
  // Splitting an empty text would still yield one part, an argument without a name.
  if (!text) return []
  return text.split(',').map((part) => {
    const [Name, value] = part.trim().split(' ')
    return { Name: Name!, Value: Number(value) }
  })
}

export function indicator(
  Name: string,
  Description: string,
  args: string,
  statements: string[],
  details: Details = {},
): IndicatorDefinition {
  // The details come last so that they can override IsMainIndex.
  return {
    Name,
    Description,
    IsMainIndex: false,
    Args: readArguments(args),
    Script: statements.join('\n'),
    ...details,
  }
}
