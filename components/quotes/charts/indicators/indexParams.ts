import { storage } from '@/app_shell/storage/pageStorage'
import type { IndicatorArgument, StoredIndicatorParameters } from '@/chart_engine'
import type { IndicatorLine } from '@/chart_engine/container/windowClicks'
import type { Bounds } from './parameterBounds'

/** The moving average is "MA" in its title and "MA6" in every table. */
export const tableKeyOf = (indexType: string) => (indexType === 'MA' ? 'MA6' : indexType)

const isArgument = (argument?: Partial<IndicatorArgument>) =>
  typeof argument?.Name === 'string' && Number.isFinite(argument.Value)

const isWhole = (entry?: Partial<StoredIndicatorParameters>) =>
  Array.isArray(entry?.paramsList) &&
  entry.paramsList.every(isArgument) &&
  Array.isArray(entry.stylesArgs) &&
  entry.stylesArgs.every((style) => typeof style?.name === 'string')

/** The user's settings by indicator. What is damaged counts as not set. */
export function readIndexParams(storageKey: string): Record<string, StoredIndicatorParameters> {
  try {
    const stored = JSON.parse(storage.get<string>(storageKey) ?? '{}') as Record<
      string,
      StoredIndicatorParameters
    >
    return Object.fromEntries(Object.entries(stored).filter(([, entry]) => isWhole(entry)))
  } catch {
    return {}
  }
}

export function saveIndexParams(
  storageKey: string,
  indexType: string,
  entry: StoredIndicatorParameters,
) {
  const all = { ...readIndexParams(storageKey), [tableKeyOf(indexType)]: entry }
  storage.set(storageKey, JSON.stringify(all))
}

export const WIDTHS: Bounds = [1, 10]

/** Keeps a parameter within its bounds; an empty field counts as the least value. */
export const within = (value: number | null | undefined, [least, greatest]: Bounds = [1, 500]) =>
  Math.min(Math.max(value || least, least), greatest)

/** "MAVOL5" is both an average and the parameter with its length: either is called by that length. */
export function labelOf(name: string, { paramsList, stylesArgs }: StoredIndicatorParameters) {
  const parameter = paramsList.find(({ Name }) => Name === name)
  const isAverage = parameter && stylesArgs.some((style) => style.name === name)
  return isAverage ? name.replace(/\d+$/, String(parameter.Value)) : undefined
}

/** Averages are named after their length, which changes: they are labelled like their parameters. */
export const stylesOf = (lines: readonly IndicatorLine[]) =>
  lines.map(({ Name, Color, LineWidth }, i) => ({
    name: Name,
    rename: /^MA\d*$/.test(Name) ? `M${i + 1}` : Name,
    lineWidth: within(parseInt(LineWidth.replace('LINETHICK', ''), 10), WIDTHS),
    color: Color.trim(),
  }))
