/*
 * Drafts option chains for a fixed list of underlyings. For each one that find knows, optionDrafts
 * crosses the next three months with calls and puts and nine strikes around the current price,
 * which makes 54 drafts. The base of each comes from premium.
 */
import type { Draft } from './draft'

/** What options are written on: product, market, type, steps between strikes. */
const families = [
  {
    on: '510050.XSHG',
    market: 'XSHO',
    type: 'O.ETF',
    step: 0.05,
    first: 10_006_001,
    kind: 'option',
  },
  {
    on: '510300.XSHG',
    market: 'XSHO',
    type: 'O.ETF',
    step: 0.1,
    first: 10_007_001,
    kind: 'option',
  },
  {
    on: '159919.XSHE',
    market: 'XSZO',
    type: 'O.ETF',
    step: 0.1,
    first: 90_003_001,
    kind: 'option',
  },
  {
    on: '000300.XSHG',
    market: 'CCFX-O',
    type: 'O.IO',
    step: 100,
    letters: 'IO',
    kind: 'commodityOption',
  },
  {
    on: 'CU888.XSGE',
    market: 'XSGE-O',
    type: 'O.CU',
    step: 1000,
    letters: 'CU',
    kind: 'commodityOption',
  },
  {
    on: 'AU888.XSGE',
    market: 'XSGE-O',
    type: 'O.AU',
    step: 8,
    letters: 'AU',
    kind: 'commodityOption',
  },
  {
    on: 'M9888.XDCE',
    market: 'XDCE-O',
    type: 'O.M',
    step: 50,
    letters: 'M',
    kind: 'commodityOption',
  },
  {
    on: 'SR888.XZCE',
    market: 'XZCE-O',
    type: 'O.SR',
    step: 100,
    letters: 'SR',
    kind: 'commodityOption',
  },
  {
    on: 'SC888.XINE',
    market: 'XINE-O',
    type: 'O.SC',
    step: 10,
    letters: 'SC',
    kind: 'commodityOption',
  },
] as const

/** The next three months, YYMM. */
const months = (date: number) =>
  [1, 2, 3].map((ahead) => {
    // Counts months from 0 so that the year can roll over: for 20251115 the values 11, 12 and 13
    // give 2512, 2601 and 2602.
    const month = (Math.floor(date / 100) % 100) - 1 + ahead
    const year = (Math.floor(date / 10_000) + Math.floor(month / 12)) % 100
    return year * 100 + (month % 12) + 1
  })

/** Worth what it pays now, and a part for the time that is left. */
function premium(spot: number, strike: number, call: boolean, monthsLeft: number): number {
  // What exercise would pay now, and never less than 0.
  const inner = Math.max(0, call ? spot - strike : strike - spot)
  // Measured in units of 12% of the spot. With spot 100, strike 112 and one month left, the
  // distance is 1, so a call is worth 2.2 * exp(-1), about 0.81, and a put 12.81.
  const distance = Math.abs(spot - strike) / (spot * 0.12)
  return inner + spot * 0.022 * Math.sqrt(monthsLeft) * Math.exp(-distance * distance)
}

export function optionDrafts(date: number, find: (key: string) => Draft | undefined): Draft[] {
  return families.flatMap((family) => {
    const underlying = find(family.on)
    if (!underlying) return []
    const { base } = underlying
    // The multiple of the step nearest to the price: a base of 4560 with step 100 gives 4600, and
    // strikes from 4200 to 5000.
    const middle = Math.round(base / family.step) * family.step
    // Runs on through months, sides and strikes, so the order of the nested loops decides which
    // option gets which code.
    let number = 'first' in family ? family.first : 0
    return months(date).flatMap((month, monthIndex) =>
      [true, false].flatMap((call) =>
        [-4, -3, -2, -1, 0, 1, 2, 3, 4].map((steps): Draft => {
          // Rounding removes the noise of floating point, which would otherwise show up in codes
          // and names.
          const strike = Number((middle + steps * family.step).toFixed(3))
          const side = call ? '购' : '沽'
          const code =
            'letters' in family
              ? `${family.letters}${month}-${call ? 'C' : 'P'}-${strike}`
              : String(number++)
          // For month 2512 the expiry is 20251224. The base has a floor of 0.08% of the
          // underlying's, as far strikes would come close to 0.
          return {
            code,
            market: family.market,
            type: family.type,
            name: `${underlying.name.replace(/主力合约$/, '')}${side}${month % 100}月${strike}`,
            kind: family.kind,
            base: Math.max(base * 0.0008, premium(base, strike, call, monthIndex + 1)),
            category: family.kind === 'option' ? 702 : 703,
            underlying: family.on,
            strike,
            call,
            expiry: 20_000_000 + month * 100 + 24,
          }
        }),
      ),
    )
  })
}
