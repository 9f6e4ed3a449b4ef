import type { TradeSection } from '../time/sessions'
import { type Clock, clockAtOffset, isWeekend, localClock } from './clock'
import {
  g_CBOTTimeData,
  g_COMEXTimeData,
  g_FuturesTimeData,
  g_LMETimeData,
  g_NYBOTTimeData,
  g_NYMEXTimeData,
} from './futuresExchanges'
import {
  IsBIT,
  IsCBOT,
  IsChinaFutures,
  IsCOMEX,
  IsET,
  IsFHK,
  IsForeignCurrency,
  IsFTSE,
  IsHK,
  IsLME,
  IsNYBOT,
  IsNYMEX,
  IsSHSZ,
  IsUSA,
} from './keyTests'
import { MarketStatus, sectionStatus } from './sectionStatus'

export { MarketStatus }

export interface StatusSources {
  now?: Date
  /** The trade sections of a security in its market's own time, as far as they are known. */
  sectionsOf?: (key: string) => readonly TradeSection[] | undefined
  /** How many minutes east of UTC its market lies. */
  offsetOf?: (key: string) => number | undefined
}

/** Open from `first` to `last`, both included; no break and no holidays. */
const dayHours =
  (first: number, last: number) =>
  (clock: Clock): MarketStatus => {
    if (isWeekend(clock)) return MarketStatus.Closed
    if (clock.time > last) return MarketStatus.AfterClose
    return clock.time < first ? MarketStatus.BeforeOpen : MarketStatus.Trading
  }

/** Open from a morning on until the small hours. */
const untilNight =
  (first: number, last: number) =>
  (clock: Clock): MarketStatus =>
    !isWeekend(clock) && (clock.time >= first || clock.time <= last)
      ? MarketStatus.Trading
      : MarketStatus.Closed

const always = () => MarketStatus.Trading
const usHours = dayHours(930, 1730)
const shareHours = dayHours(925, 1540)

interface StatusRule {
  when: (key: string) => boolean
  status: (clock: Clock, now: Date, key: string) => MarketStatus
}

/** Markets whose hours are known without their sections. The first row that fits decides. */
const knownHours: readonly StatusRule[] = [
  { when: IsUSA, status: (_, now) => usHours(clockAtOffset(now, -4)) },
  { when: (key) => IsBIT(key) || IsForeignCurrency(key), status: always },
  { when: IsFTSE, status: untilNight(830, 500) },
  { when: IsFHK, status: untilNight(900, 320) },
  { when: IsET, status: always },
  { when: IsHK, status: dayHours(925, 1630) },
  { when: IsSHSZ, status: shareHours },
]

/** The usual hours of exchanges while a security's own sections are not known. */
const usualHours: readonly StatusRule[] = [
  { when: IsNYMEX, status: (_, now, key) => g_NYMEXTimeData.GetMarketStatus(key, now) },
  { when: IsCOMEX, status: (_, now, key) => g_COMEXTimeData.GetMarketStatus(key, now) },
  { when: IsNYBOT, status: (_, now, key) => g_NYBOTTimeData.GetMarketStatus(key, now) },
  { when: IsCBOT, status: (_, now, key) => g_CBOTTimeData.GetMarketStatus(key, now) },
  { when: IsLME, status: (_, now, key) => g_LMETimeData.GetMarketStatus(key, now) },
  { when: IsChinaFutures, status: (_, now, key) => g_FuturesTimeData.GetMarketStatus(key, now) },
  { when: () => true, status: shareHours },
]

/** Whether a security's market is trading now. */
export function GetMarketStatus(
  text?: string,
  { now = new Date(), sectionsOf, offsetOf }: StatusSources = {},
): MarketStatus {
  if (!text) return MarketStatus.Closed
  const key = text.toUpperCase()
  const clock = localClock(now)
  const fits = ({ when }: StatusRule) => when(key)
  const known = knownHours.find(fits)
  if (known) return known.status(clock, now, key)
  const sections = sectionsOf?.(text)
  if (sections?.length) {
    const offset = offsetOf?.(text)
    return sectionStatus(sections, offset === undefined ? clock : clockAtOffset(now, offset / 60))
  }
  return usualHours.find(fits)!.status(clock, now, key)
}
