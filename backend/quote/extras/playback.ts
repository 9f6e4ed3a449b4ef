import type { FieldValue } from '@/contract/security'
import { list, number } from '../../http/call'
import { timestampOf } from '../../market/moments'
import { calendarOf, dayOfDate } from '../../market/calendar'
import { regionOf } from '../../market/closes'
import { ticksOf } from '../../market/ticks'
import type { Answer } from '../routes'

const levels = [1, 2, 3, 4, 5]

const fields = [
  ...'data_timestamp trade_status last_px open_px high_px low_px preclose_px px_change px_change_rate'.split(
    ' ',
  ),
  ...'business_amount business_balance current_amount shares_per_hand'.split(' '),
  ...levels.flatMap((n) => [
    `buyprice0${n}`,
    `buyvolume0${n}`,
    `sellprice0${n}`,
    `sellvolume0${n}`,
  ]),
]

/** Every change of a past day; prices are whole numbers of the last decimal, rates of hundredths. */
export const pastSnapshots: Answer = (source, params) => {
  const [key = ''] = list(params, 'en_prod_code')
  const security = source.market.universe.find(key)
  if (!security) return { data: { fields } }
  const dayIndex = calendarOf(regionOf(security)).indexAt(dayOfDate(number(params, 'date')))
  const ticks = ticksOf(source.market, security, dayIndex)
  const { previous } = source.market.path(security, dayIndex)
  const { lot } = security.kind
  const open = ticks[0]?.price ?? previous
  let [high, low, volume, turnover] = [open, open, 0, 0]
  const rows = ticks.map((tick, place): [string, FieldValue[]] => {
    const { price } = tick
    high = Math.max(high, price)
    low = Math.min(low, price)
    volume += tick.volume
    turnover += tick.turnover
    const change = price - previous
    const size = (n: number) => lot * (1 + ((tick.volume / lot + n * 7) % 90))
    const book = levels.flatMap((n) => [price - n + 1, size(n), price + n, size(n + 3)])
    return [
      `s${place}`,
      [
        timestampOf(tick.time),
        'TRADE',
        price,
        open,
        high,
        low,
        previous,
        change,
        Math.round((change / previous) * 10_000),
        volume,
        Math.round(turnover),
        tick.volume,
        lot,
        ...book,
      ],
    ]
  })
  return { data: { fields, ...Object.fromEntries(rows) } }
}
