/*
 * Fetches the points of a curve for one day and supplies the columns that turn them into text. A
 * point is a tuple, and the columns pick their values from it by position, so the order in `Point`
 * binds the request and both column lists.
 */
import { zuf } from '@/app_shell/zuf'
import { formatNumberTime } from '@/dictionaries/time/dates'

/** One point of a released curve. The factor is multiplied by a million. */
export type Point = [releaseTime: number, rate: number, factor: number, date: number]

/** `day` is "YYYY-MM-DD". */
export async function pointsOfDay(key: string, day: string, handle: AbortController) {
  const date = day.replaceAll('-', '')
  const { data } = await zuf.api.fin.quote.getTickRange({
    prod_code: key,
    start_date_time: `${date}0000`,
    end_date_time: `${date}2359`,
    fields: 'business_amount,business_count',
    __abortController__: handle,
  })
  // A key without points in the answer gives an empty list.
  return (data.tick[key] ?? []) as Point[]
}

export interface PointColumn {
  id: string
  name: string
  align?: 'left'
  textOf: (point: Point) => string
}

/**
 * Keeps the first eight digits, so 202612230905 and the bare date 20261223 both give 2026-12-23.
 */
const dateText = (time: number) => formatNumberTime(Number(String(time).slice(0, 8)), 'yyyy-MM-dd')!

const release: PointColumn = {
  id: 'releasDate',
  name: '发布日期',
  align: 'left',
  textOf: ([time]) => dateText(time),
}
const dateOf = ([, , , date]: Point) => dateText(date)
const rateOf = ([, rate]: Point) => rate.toFixed(4)

/**
 * Dividing by a million undoes the scaling of the factor: 985000 shows as 0.985000.
 */
export const spotColumns: PointColumn[] = [
  release,
  { id: 'discountDay', name: '贴现日', textOf: dateOf },
  { id: 'spotRate', name: '即期利率%', textOf: rateOf },
  { id: 'discountFactor', name: '贴现因子', textOf: ([, , factor]) => (factor / 1e6).toFixed(6) },
]

export const forwardColumns: PointColumn[] = [
  release,
  { id: 'forwardDate', name: '远期利率日期', textOf: dateOf },
  { id: 'forwardInterestRate', name: '远期利率%', textOf: rateOf },
]
