/**
 * Does the arithmetic of charts and quote boards without touching the page. A request's type picks
 * the calculation from a map, and its params go there unchecked. The chart calculations cut out
 * the shown entries and turn values into pixel positions; the one for quotes turns a table into
 * rows of texts. The id plays no part here and only lets the caller match an answer to its
 * request.
 */
export interface CalculationRequest {
  type: string
  id: unknown
  params: object
}

/** Which entries of a series are shown, and in which frame. */
interface Shown<Entry> {
  data: Entry[]
  offset: number
  count: number
  min: number
  max: number
  minY: number
  maxY: number
  height: number
  left: number
  right: number
  width: number
}

/**
 * Without the lower bound of 0, an offset of 0 and a count of -1 would make slice count from the
 * end and return nearly everything.
 */
const shownOf = <Entry>({ data, offset, count }: Shown<Entry>) =>
  data.slice(offset, offset + Math.max(0, count))

/**
 * Pixels count downwards, so min lies at maxY. Values outside the range stick to its edges, and
 * when min equals max the edges answer before the division by zero is reached.
 */
function yOf(value: number, { min, max, minY, maxY, height }: Shown<unknown>) {
  if (value <= min) return maxY
  return value >= max ? minY : maxY - (height * (value - min)) / (max - min)
}

const candles = (frame: Shown<Record<'Low' | 'High' | 'Open' | 'Close', number>>) =>
  shownOf(frame).map(({ Low, High, Open, Close }) => ({
    yLow: yOf(Low, frame),
    yHigh: yOf(High, frame),
    yOpen: yOf(Open, frame),
    yClose: yOf(Close, frame),
  }))

/**
 * Steps are width / count, so a series with fewer entries than count keeps its spacing and leaves
 * the right side free.
 */
const points = (frame: Shown<number>) =>
  shownOf(frame).map((value, index) => ({
    x: frame.left + (frame.width * index) / frame.count,
    y: yOf(value, frame),
  }))

const twoDecimals = (value: unknown) => Number(value).toFixed(2)
const inYi = (value: unknown) => `${twoDecimals(Number(value) / 1e8)}亿`
const inWan = (value: unknown) => `${twoDecimals(Number(value) / 1e4)}万`

const formats: Record<string, (value: unknown) => string> = {
  // Goes by the length of the written number: 123456789 has nine digits and becomes 1.23亿,
  // 12345678 has eight and becomes 1234.57万.
  business_amount: (value) => (String(value).length > 8 ? inYi(value) : inWan(value)),
  business_balance: inYi,
  market_value: inYi,
  px_change_rate: twoDecimals,
  px_change: twoDecimals,
  last_px: twoDecimals,
  amplitude: twoDecimals,
  pe_rate: twoDecimals,
  dyn_pb_rate: twoDecimals,
  preclose_px: twoDecimals,
  turnover_ratio: twoDecimals,
  vol_ratio: twoDecimals,
}

/** A table of quotes as rows of texts. */
const rows = ({ data }: { data: { fields: string[] } & Record<string, unknown[]> }) =>
  Object.entries(data).flatMap(([prod_code, values], prod_order) => {
    // The list of field names is no quote, yet it takes up a position: when it comes first,
    // prod_order starts at 1.
    if (prod_code === 'fields') return []
    // Values belong to fields by position. A field without a format keeps its raw value.
    const cells = data.fields.map((field, i) => [field, formats[field]?.(values[i]) ?? values[i]])
    const show_prod_code = prod_code.slice(0, 6)
    return { prod_order, prod_code, show_prod_code, ...Object.fromEntries(cells) } as object
  })

/**
 * A Map finds nothing for a type such as constructor, which a plain object would inherit.
 */
const calculations = new Map<string, (params: never) => object[]>([
  ['ChartKLine', candles],
  ['ChartLine', points],
  ['ChartVolStick', points],
  ['cal', rows],
])

export const calculate = ({ type, params }: CalculationRequest) =>
  calculations.get(type)?.(params as never) ?? []
