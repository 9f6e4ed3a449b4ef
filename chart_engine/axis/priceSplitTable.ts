/** Gives the grid interval to try first for a value, and the steps by which to enlarge it. */
export interface SplitRule {
  FixInterval: number
  Increase: number
}

export interface SplitTable {
  Find(value: number): SplitRule | undefined
}

type Rule = readonly [fixInterval: number, increase: number]
interface Row extends SplitRule {
  low: number
  high: number
}

/** A decade starting at D has four rows: up to 2D, 4D, 5D and 10D. */
const QUARTERS = [1, 2, 4, 5, 10] as const

/** Exact where a product would not be: 4 × 10⁻⁶. */
const scaled = (digits: number, exponent: number) => Number(`${digits}e${exponent}`)

const same = (rule: Rule): Rule[] => [rule, rule, rule, rule]
const fraction = (exponent: number): Rule[] =>
  [
    [1, 1],
    [2, 2],
    [4, 1],
    [5, 5],
  ].map(([fix, step]) => [scaled(fix!, exponent), scaled(step!, exponent - 1)])
const large = (exponent: number) => same([scaled(1, exponent), scaled(1, exponent - 1)])

const decades: [exponent: number, rules: Rule[]][] = [
  ...[-6, -5, -4, -3, -2, -1].map((n): [number, Rule[]] => [n, fraction(n)]),
  [0, same([0.5, 0.05])],
  [
    1,
    [
      [10, 2],
      [20, 5],
      [40, 2],
      [50, 10],
    ],
  ],
  [
    2,
    [
      [100, 10],
      [200, 20],
      [400, 10],
      [500, 50],
    ],
  ],
  [
    3,
    [
      [1000, 50],
      [2000, 50],
      [4000, 50],
      [5000, 100],
    ],
  ],
  ...[4, 5, 6, 7, 8, 9].map((n): [number, Rule[]] => [n, large(n)]),
]

const rows: Row[] = decades.flatMap(([exponent, rules]) =>
  rules.map(([FixInterval, Increase], i) => ({
    low: scaled(QUARTERS[i]!, exponent),
    high: scaled(QUARTERS[i + 1]!, exponent),
    FixInterval,
    Increase,
  })),
)

export const PriceSplitTable: SplitTable = {
  Find: (value) => rows.find(({ low, high }) => value > low && value <= high),
}

/** Round steps for price axes: 1, 2 and 5 in every decade. */
export const RoundStepTable: SplitTable = {
  Find(value) {
    if (!(value > 0) || !isFinite(value)) return undefined
    const exponent = Math.floor(Math.log10(value) + 1e-9)
    const digits = [1, 2, 5, 10].find((n) => value <= scaled(n, exponent) * (1 + 1e-9))!
    const step = scaled(digits, exponent)
    return { FixInterval: step, Increase: step }
  },
}
