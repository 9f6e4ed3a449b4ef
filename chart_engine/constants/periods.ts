/** Families of the `Period` of a series: 0 day, 4 one minute, 10 tick, 100 and 101 intraday. */

/** What indicators are told of a chart of trading days. */
export const INTRADAY_PERIOD = 101

const between = (period: number, above: number, upTo: number) => period > above && period <= upTo

/** Periods built from day bars; the day itself counts when `base` is set. */
export const IsDayPeriod = (period: number, base: boolean): boolean =>
  [1, 2, 3, 9, 21].includes(period) || between(period, 40000, 49999) || (base && period === 0)

/** Periods built from one-minute bars; the minute itself counts when `base` is set. */
export const IsMinutePeriod = (period: number, base: boolean): boolean =>
  [5, 6, 7, 8, 11, 12].includes(period) || between(period, 20000, 29999) || (base && period === 4)

export const IsSecondPeriod = (period: number): boolean => between(period, 30000, 32000)

export const IsTickPeriod = (period: number): boolean => period === 10

/** A day's minutes, or those of several. @public */
export const IsTrendPeriod = (period: number): boolean => period === 100 || period === 101
