/*
 * Builds the securities of the interest rate swap curves: for every rate and release a block of
 * standard tenors, a dated spot curve and a dated forward curve. All of them read the curve that
 * the rate's curveOf picks, the standard tenors by way of middleOf. Forward points are derived
 * from the spot points, so the two share their dates and factors. A second family lists the
 * standard blocks, with a row for each rate.
 */
import type { Curve } from '../../../models/curves'
import { DAY } from '../../../models/walk'
import { dateOfDay } from '../../../time/calendar'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import type { CurvePoint, Family } from '../../family'
import { loanRates, middleOf, moneyRates, type Reference } from './swapRates'

/** A day has two releases. Each has a type for its standard tenors, its spot curves and its forward curves. */
const releases = [
  { ending: 'FC', caption: '定盘', kind: 'repoFixing', types: ['CBSCD', 'CASCD', 'CSCD'] },
  { ending: 'C', caption: '收盘', kind: 'closingCurve', types: ['CBSCS', 'CASCS', 'CSCS'] },
] as const

type Release = (typeof releases)[number]

/**
 * Both families walk this list, so a rate added here gains its blocks, its dated curves and its
 * rows together.
 */
const rates = [...moneyRates, ...loanRates]

/** Standard tenors are fractions, not per cent. */
const asFraction = { decimals: 6 }

const standardBlock = (rate: Reference, { ending, caption, kind, types }: Release): Block => [
  `${rate.prefix}SPOT.${ending}.XBMM`,
  rate.terms.map((term) => {
    const name = `${rate.name} ${term} 即期${caption}`
    // The order within types matters: standard tenors first, then spot, then forward. datedLists
    // and typeNames count on the same positions.
    const identity = { type: types[0], kind, traits: asFraction, name }
    return termEntry(`${rate.prefix}SPOT${term}.${ending}`, term, identity, ({ curves }) => {
      const middle = middleOf(rate, term, curves)
      // The curve is in per cent, so 1.85 becomes 0.0185, which is why these prices need six
      // decimals.
      return { price: (minute) => middle(minute) / 100 }
    })
  }),
]

const POINTS = 80
const LONGEST = 10

/** Evenly up to ten years. Interest is added once a year. */
function spotPoints(at: Curve['at'], minute: number) {
  return Array.from({ length: POINTS }, (_, index) => {
    // The first point lies 46 days ahead (45.66 rounded), the eighth 365 and the last 3653.
    const days = Math.round(((index + 1) * LONGEST * 365.25) / POINTS)
    const years = days / 365
    const rate = at(years, minute)
    const date = dateOfDay(Math.floor(minute / DAY) + days)
    return { date, rate, factor: (1 + rate / 100) ** -years, years }
  })
}

/** What money earns from the point before until each point. */
const forwardPoints = (at: Curve['at'], minute: number): CurvePoint[] =>
  spotPoints(at, minute).map(({ date, factor, years }, index, all) => {
    // The first point has none before it and starts from a factor of 1 at no years, so its forward
    // rate equals its spot rate.
    const before = all[index - 1] ?? { factor: 1, years: 0 }
    const growth = (before.factor / factor) ** (1 / (years - before.years))
    return { date, factor, rate: (growth - 1) * 100 }
  })

const datedLists = ({ ending, caption, kind, types: [, spot, forward] }: Release) =>
  [
    { type: spot, mark: 'ZERO', title: '即期', pointsOf: spotPoints },
    { type: forward, mark: 'FWD', title: '远期', pointsOf: forwardPoints },
  ].map(({ type, mark, title, pointsOf }): Block => [
    `MMCFES.${type}`,
    rates.map(({ name, prefix, curveOf }) => ({
      code: `${prefix}${mark}.${ending}`,
      make: ({ curves }) => ({
        type,
        kind,
        name: `利率互换 ${name} ${title}${caption}曲线`,
        pricing() {
          const at = curveOf(curves)
          // The price is the rate for one year; the points are worked out afresh for the minute
          // asked.
          return { price: (minute) => at(1, minute), points: (minute) => pointsOf(at, minute) }
        },
      }),
    })),
  ])

const released = { kind: 'closingCurve', category: 309 } as const

const curves: Family = {
  ...released,
  market: 'MMCFES',
  type: 'CBSCS',
  typeNames: Object.fromEntries(
    releases.flatMap(({ caption, types }) =>
      ['标准期限即期', '全期限即期', '基准指标远期'].map((title, index) => [
        types[index],
        `利率互换${title}${caption}曲线`,
      ]),
    ),
  ),
  ...onDemand(/^MMCFES\.|SPOT\./, () =>
    releases.flatMap((release) => [
      ...rates.map((rate) => standardBlock(rate, release)),
      ...datedLists(release),
    ]),
  ),
}

const standardLists: Family = {
  ...released,
  market: 'XBMM',
  type: 'SIRS.C',
  ...onDemand(/^XBMM\.SIRS\./, () =>
    releases.map((release) => {
      const type = `SIRS.${release.ending}`
      const rowOf = (rate: Reference) =>
        blockRow(standardBlock(rate, release), type, `利率互换${release.caption}曲线(${rate.name})`)
      return [`XBMM.${type}`, rates.map(rowOf)]
    }),
  ),
}

export const swapCurveFamilies = [curves, standardLists]
