import { type Column, isNumber, type ScriptValue } from './define'

/** What the chips are estimated from, one value a bar. Volume and capital are counted in shares. */
export interface ChipBars {
  length: number
  High: Column
  Low: Column
  Close: Column
  volumeAt: (bar: number) => number
  /** Shares in circulation; NaN where they are not known. */
  capitalAt: (bar: number) => number
}

/** Ends the script, with the function's name before these words. */
type Fail = (words: string) => never

const HIGHEST_PRICE = 1000

/** In floating point 100 × 1.15 is a little less than 115. */
const hundredthsOf = (price: number) => Math.trunc(Math.round(price * 1e8) / 1e6)

/** At which prices the shares in circulation were last bought: a volume for every 0.01. */
class Chips {
  readonly volumes: Float64Array
  private readonly bottom: number

  /** Begins empty, and wide enough for the bars from `first` to `last`. */
  constructor(
    private readonly bars: ChipBars,
    [first, last]: [number, number],
    fail: Fail,
  ) {
    let [low, high] = [Infinity, -Infinity]
    for (let bar = first; bar <= last; bar++) {
      if (bars.Low[bar]! < low) low = bars.Low[bar]!
      if (bars.High[bar]! > high) high = bars.High[bar]!
    }
    const hasPrices = low <= high
    if (hasPrices && (low < 0 || high > HIGHEST_PRICE))
      fail('历史K线最大最小值错误, 超出(0,1000)范围')
    this.bottom = hasPrices ? hundredthsOf(low) - 1 : 0
    this.volumes = new Float64Array(hasPrices ? hundredthsOf(high) + 2 - this.bottom : 0)
  }

  /** Negative below the range. */
  private cellOf(price: number) {
    return Math.min(this.volumes.length - 1, hundredthsOf(price) - this.bottom)
  }

  /** The bar's turnover changes hands; its volume lies as a triangle over its prices. */
  add(bar: number) {
    const { volumes, bars } = this
    const volume = bars.volumeAt(bar)
    const [low, high, close] = [bars.Low, bars.High, bars.Close].map((prices) =>
      Math.max(0, this.cellOf(prices[bar]!)),
    ) as [number, number, number]
    if (!isNumber(volume + low + high + close)) return

    const kept = 1 - Math.min(1, volume / bars.capitalAt(bar))
    for (let cell = 0; cell < volumes.length; cell++) volumes[cell]! *= kept

    const peak = Math.trunc((low + high + 2 * close) / 4)
    if (peak <= low || peak >= high) return void (volumes[peak]! += volume)
    const height = (2 * volume) / (high - low)
    for (let cell = low; cell <= high; cell++) {
      const foot = cell < peak ? low : high
      volumes[cell]! += (height * (cell - foot)) / (peak - foot)
    }
  }

  /** The volume that was bought at a price or below it, and what it cost. */
  upTo(price: number) {
    let [volume, value] = [0, 0]
    for (let cell = 0, last = this.cellOf(price); cell <= last; cell++) {
      volume += this.volumes[cell]!
      value += 0.01 * (cell + this.bottom) * this.volumes[cell]!
    }
    return { volume, value }
  }

  get total() {
    return this.upTo(HIGHEST_PRICE + 1).volume
  }

  /** The price below which a share of all chips lies; 0 if there is none. */
  costOf(share: number) {
    const { volumes, bottom } = this
    const wanted = share * this.total
    let sum = 0
    const cell = volumes.findIndex((volume) => (sum += volume) >= wanted)
    return cell < 0 ? 0 : (((volumes.length - 1) * cell) / volumes.length + bottom) / 100
  }
}

const valueAt = (value: ScriptValue | undefined, bar: number) =>
  value instanceof Float64Array ? value[bar]! : typeof value === 'number' ? value : NaN

const blank = ({ length }: ChipBars) => new Float64Array(length).fill(NaN)

/** Reads the chips after every bar whose capital is known. Where `read` has no answer, the last one holds. */
function alongAllBars(
  bars: ChipBars,
  fail: Fail,
  read: (chips: Chips, bar: number) => number | undefined,
): Column {
  const out = blank(bars)
  const chips = new Chips(bars, [0, bars.length - 1], fail)
  let last = 0
  for (let bar = 0; bar < bars.length && chips.volumes.length; bar++) {
    if (!(bars.capitalAt(bar) > 1)) continue
    chips.add(bar)
    out[bar] = last = read(chips, bar) ?? last
  }
  return out
}

type ChipFunction = (bars: ChipBars, args: ScriptValue[], fail: Fail) => Column

export const chipFunctions: Record<string, ChipFunction> = {
  /** The price below which so many per cent of the chips lie. */
  COST(bars, [percent], fail) {
    const share = valueAt(percent, 0) / 100
    if (!(share >= 0.000001 && share <= 1)) return blank(bars)
    const out = alongAllBars(bars, fail, (chips) => chips.costOf(share))
    for (let bar = 0; bar < bars.length; bar++)
      if (bars.capitalAt(bar) <= 1) out[bar] = out[bar - 1] || 0
    return out
  },

  /** The share of the chips below a price. */
  WINNER: (bars, [price], fail) =>
    alongAllBars(bars, fail, (chips, bar) => {
      const { total } = chips
      return total ? chips.upTo(valueAt(price, bar)).volume / total : undefined
    }),

  /** The mean cost of the chips between two prices. */
  COSTEX: (bars, [one, other], fail) =>
    alongAllBars(bars, fail, (chips, bar) => {
      const [upper, lower] = [chips.upTo(valueAt(one, bar)), chips.upTo(valueAt(other, bar))]
      const [volume, value] = [upper.volume - lower.volume, upper.value - lower.value]
      return volume && Math.abs(value) > 0.001 ? value / volume : undefined
    }),

  /** `WINNER` among the chips of the last bars alone. */
  LWINNER(bars, [days, price], fail) {
    const count = Math.trunc(valueAt(days, 0))
    if (!(count > 0)) fail('第1个参数错误')
    const out = blank(bars)
    for (let last = count - 1; last < bars.length; last++) {
      const first = last - count + 1
      const chips = new Chips(bars, [first, last], fail)
      if (!chips.volumes.length) break
      for (let bar = first; bar <= last; bar++) if (bars.capitalAt(bar) >= 1) chips.add(bar)
      const { volume } = chips.upTo(valueAt(price, last))
      out[last] = volume > 0 ? volume / chips.total : (out[last - 1] ?? NaN)
    }
    return out
  },

  /** The share of the capital that has not been traded in the bars before. */
  PPART(bars, [days]) {
    const count = Math.trunc(valueAt(days, 0))
    const out = blank(bars)
    for (let bar = count; count >= 0 && bar < bars.length; bar++) {
      let traded = 0
      for (let before = bar - count; before < bar; before++) traded += bars.volumeAt(before) || 0
      if (bars.capitalAt(bar) > 0) out[bar] = 1 - traded / bars.capitalAt(bar)
    }
    return out
  },

  PWINNER: blank,
}
