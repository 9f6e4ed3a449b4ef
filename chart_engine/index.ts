import { MARKET_SUFFIX_NAME } from '@/dictionaries/market/marketSuffixName'
import { REDaror } from './facade/redaror'
import { GetfloatPrecision } from './format/precision'
import { IndexScript } from './indicators/indexScript'
import { BuildMinuteCoordinate } from './intraday/minuteCoordinate'
import { GetDevicePixelRatio } from './pixel'
import { REDAROR_EVENT_ID } from './types'

/** Everything that a screen may need of the engine, in one object. @public */
export const ChartEngine = {
  REDaror,
  REDAROR_EVENT_ID,
  MARKET_SUFFIX_NAME,
  GetDevicePixelRatio,
  GetfloatPrecision,
}

export { BuildMinuteCoordinate, IndexScript, REDaror, REDAROR_EVENT_ID }
export { ArrayFormulaFunctions } from './indicators/arrayFormulaFunctions'
/** What is marked beside bars: news, reports, trades. @public */
export { KLineInfoFactory, MinuteInfoFactory } from './kline/info/factories'
export type { IndicatorKey } from './indicators/indexScript'
export type { ChartKinds } from './facade/builders'
export type { FacadeOf } from './facade/facadeOf'
export type { ChartDrawing } from './drawings/chartDrawing'
export { SpreadChartType } from './spread/spreadChart'
export type { SpreadDataPacket, SpreadDayPacket, SpreadPoint } from './spread/spreadChart'
export type { FlowItem, FlowLine } from './ticks/types'
export type * from './types'
