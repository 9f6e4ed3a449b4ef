import type { TradePeriod } from '@/contract/services/market'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { translateTimezone } from '@/dictionaries/time/periods'
import { timeToMinutes } from '@/dictionaries/time/sessions'
import { getReal } from '../requests/real'
import { allSummaries, tableOf } from './marketTables'
import { presentDayOf } from './presentDay'

const period = (open_time: number, close_time: number): TradePeriod => ({
  open_time,
  close_time,
  open_min: timeToMinutes(open_time),
  close_min: timeToMinutes(close_time),
})

const defaultPeriods = () => [period(930, 1130), period(1300, 1500)]

type Rules = Record<string, Record<string, { open_time: number; close_time: number }[]>>

/**
 * The periods that a loaded market gives a security; a market without any has the usual ones. Nothing for what it does
 * not list.
 */
function fromTable(code: string, marketCode: string, isBJTime: boolean): TradePeriod[] | undefined {
  const market = rootOf(marketCode)
  const table = tableOf(marketCode) ?? tableOf(market)
  const product = table?.byCode().get(code)
  if (!table || !product) return undefined
  const rule = String(product.trade_time_rule ?? '')
  const sections = (table.trade_section_biz_grp as Rules | undefined)?.[rule]?.[rule]
  if (!sections) return defaultPeriods()
  const periods = sections.map(({ open_time, close_time }) => period(open_time, close_time))
  const timezone = allSummaries()[market]?.timezone
  return timezone === undefined ? periods : translateTimezone(periods, isBJTime, timezone)
}

/** What servers told of a day (YYYYMMDD), which may be half a one. */
const asked = new Map<string, { periods: TradePeriod[]; day: number }>()
export const forgetTradePeriods = () => asked.clear()

/** "930,1130,1300,1500" */
function parsePeriods(text: string): TradePeriod[] {
  const times = text.split(',').map(Number)
  return Array.from({ length: Math.floor(times.length / 2) }, (_, i) =>
    period(times[2 * i]!, times[2 * i + 1]!),
  )
}

async function fromServer(key: string): Promise<TradePeriod[]> {
  try {
    const fields = 'trade_section_grp,market_date'
    const { [key]: snapshot } = await getReal({ en_prod_code: key, fields })
    const text = snapshot?.trade_section_grp
    if (typeof text !== 'string' || !text) return defaultPeriods()
    const periods = parsePeriods(text)
    asked.set(key, { periods, day: snapshot?.market_date || Infinity })
    return copy(periods)
  } catch (error) {
    log(`获取${key}交易时间段报错 原因：${failureText(error)}`, 'error')
    return defaultPeriods()
  }
}

/** Callers drop and move periods of the lists they get. */
const copy = (periods: TradePeriod[]) => periods.map((each) => ({ ...each }))

/** At once where the market's table or an earlier answer is there. */
export function getTradeSectionGroup(code: string, marketCode: string, isBJTime = false) {
  const key = `${code}.${rootOf(marketCode)}`
  const known = asked.get(key)
  if (known && known.day >= presentDayOf(key, marketCode)) return copy(known.periods)
  return fromTable(code, marketCode, isBJTime) ?? fromServer(key)
}
