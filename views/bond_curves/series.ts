import type { MultiTermSnapshot } from '@/components/quotes/charts/series/types'
import { compareTenors } from '@/dictionaries/format/tenors'
import { PRECISION, sides, type CurveChoice } from './families'

/** The curves by their codes. The main one may be one of the overlays too, and is drawn once. */
export interface CurveSet {
  main: string
  overlays: readonly string[]
}

/** By the ids of the series. */
export interface SeriesChoice {
  checked: readonly string[]
  /** What was checked of an overlay when it became the main curve, for when it is an overlay again. */
  remembered: readonly string[]
}

const seriesIdsOf = (curve: string) => sides.map(({ id }) => `${curve}_${id}`)

/** The three series of the curve at an index of the set. */
export const linesOf = ({ value, name }: CurveChoice, index: number) =>
  sides.map(({ ending, businessType }, side) => ({
    id: seriesIdsOf(value)[side]!,
    name: name + ending,
    businessType,
    color: `--bond-yield-curve-chart-color${index * sides.length + side + 1}`,
    isShow: true,
  }))

const among = (ids: readonly string[], others: readonly string[]) =>
  ids.filter((id) => others.includes(id))
const without = (ids: readonly string[], others: readonly string[]) =>
  ids.filter((id) => !others.includes(id))

/** What of some checks belongs to a set. The main curve is never without a series. */
export function fitChecks(checked: readonly string[], { main, overlays }: CurveSet) {
  const all = [...new Set([main, ...overlays])].flatMap(seriesIdsOf)
  if (!checked.length) return all
  const own = seriesIdsOf(main)
  return among(all, among(own, checked).length ? checked : [...own, ...checked])
}

/** The new main curve shows the sides that the former one showed. */
function changeMain({ checked, remembered }: SeriesChoice, from: string, to: string): SeriesChoice {
  const [former, next] = [seriesIdsOf(from), seriesIdsOf(to)]
  const inherited = next.filter((_, side) => checked.includes(former[side]!))
  return {
    checked: [
      ...without(checked, [...former, ...next]),
      ...inherited,
      ...among(former, remembered),
    ],
    remembered: [...new Set([...remembered, ...among(next, checked)])],
  }
}

/** The checks after another main curve was chosen, or overlays came or went. */
export function followCurves(
  choice: SeriesChoice,
  before: CurveSet,
  after: CurveSet,
): SeriesChoice {
  const { checked, remembered } =
    before.main === after.main ? choice : changeMain(choice, before.main, after.main)
  const added = without(after.overlays, [...before.overlays, after.main]).flatMap(seriesIdsOf)
  return { checked: fitChecks([...checked, ...added], after), remembered }
}

/** The user has ticked other series. */
export const changeChecks = ({ remembered }: SeriesChoice, checked: readonly string[]) => ({
  checked,
  remembered: among(remembered, checked),
})

/** The main curve's last series cannot be taken away. */
export function lockedOf(checked: readonly string[], main: string) {
  const own = among(seriesIdsOf(main), checked)
  return own.length === 1 ? own[0] : undefined
}

/** Several curves over all their tenors. */
export function joinCurves(curves: readonly (readonly MultiTermSnapshot[])[]): MultiTermSnapshot[] {
  const points = curves.flat()
  return [...new Set(points.map(({ name }) => name))].sort(compareTenors).map((name) => ({
    name,
    precision: PRECISION,
    data: points.flatMap((point) => (point.name === name ? point.data : [])),
  }))
}
