/*
 * Settles the day from the clock and the latest quote, asks whether the fund's channels are closed
 * on it, and joins both into one text. The clock's day is a stored value that changes only when
 * `renew` is called, and the load takes the resulting date as its subject.
 */
import dayjs from 'dayjs'
import { computed, ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/log'
import { getCurrentDate, getDatePreOrAfter } from '@/app_shell/utils/dateUtils'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import { useLoad } from '@/components/common/load/useLoad'
import { useViewActivity } from '@/components/common/viewActivity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import { formatNumberTime, nowText } from '@/dictionaries/time/dates'
import type { ConnectFundParams } from './funds'

/** Until then the figures are yesterday's. */
const DAY_BEGINS = '08:56'
const CLOSED = 2

/**
 * Compared as text, which works because hours and minutes have two digits: "08:55" comes before
 * "08:56" and gives the day before.
 */
const dateOfFigures = () => getCurrentDate(nowText().slice(11) < DAY_BEGINS ? -1 : 0)

async function isClosedOn(date: string, TradingType: string) {
  try {
    const { data } = await zuf.api.fin.quote.tradingDayInfo({
      ApiName: 'Fund.Topic.Other.HSGTTradingDayInfo',
      TradingType,
      BeginDate: getDatePreOrAfter(date, -1),
      EndDate: getDatePreOrAfter(date, 1),
      WriteType: 'json',
      Compress: false,
    })
    const days = data.rows as unknown as [date: string, status: number][]
    // The request spans a day on either side, so the row of this date has to be picked out.
    // Without such a row the day counts as open.
    return days.some(([day, status]) => day.startsWith(date) && Number(status) === CLOSED)
  } catch (error) {
    log(`沪深港通获取交易时间接口报错 原因：${failureText(error)}`, 'error')
    throw error
  }
}

/** "3月05日 交易": the day of a fund's figures, and whether it trades on that day. */
export function useTradingDay(
  fund: ConnectFundParams,
  /** YYYYMMDD, of the latest quote. The computer's clock may be behind it. */
  marketDate: () => number | undefined,
) {
  const [view, common] = [useViewActivity(), useCommonStore()]
  const clockDate = ref(dateOfFigures())
  const renew = () => (clockDate.value = dateOfFigures())
  const todayDate = computed(() => {
    // Dates written as yyyy-MM-dd sort as text in the order of time, so the later of the two wins.
    const quoted = formatNumberTime(marketDate() ?? 0, 'yyyy-MM-dd')!
    return quoted > clockDate.value ? quoted : clockDate.value
  })
  watch([() => view.isActive, () => common.networkStatus], renew)
  useNewMarketDay(fund.resetMarket, `${fund.title}日期`, renew)

  const { data: isClosed } = useLoad(
    () => todayDate.value,
    (date) => isClosedOn(date, fund.tradingType),
  )
  // As long as `isClosed` has no value, the text says 交易.
  return computed(
    () => `${dayjs(todayDate.value).format('M月DD日')} ${isClosed.value ? '休市' : '交易'}`,
  )
}
