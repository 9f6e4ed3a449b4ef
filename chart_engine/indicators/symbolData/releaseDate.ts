import type { PriceBar } from '../../types/bars'
import type { Column } from '../functions/define'

export interface CompanyReply {
  stock?: { company?: { releasedate?: number } }[]
}

const DAY = 86_400_000

/** Days since 1970 of a date YYYYMMDD. */
const dayOf = (date: number) =>
  Date.UTC(Math.trunc(date / 10_000), (Math.trunc(date / 100) % 100) - 1, date % 100) / DAY

/** For each bar, the days since the company was listed; undefined when the reply is of no use. */
export function RecvCompanyReleaseDate(
  { stock }: CompanyReply,
  bars: readonly PriceBar[],
): Column | undefined {
  const listed = stock?.length === 1 ? stock[0]!.company?.releasedate : undefined
  return listed ? Float64Array.from(bars, (bar) => dayOf(bar.Date) - dayOf(listed)) : undefined
}
