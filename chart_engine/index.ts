import { REDaror } from './facade/redaror'
import { GetfloatPrecision } from './format/precision'
import { IndexScript } from './indicators/indexScript'
import { BuildMinuteCoordinate } from './intraday/minuteCoordinate'
import { GetDevicePixelRatio } from './pixel'
import { REDAROR_EVENT_ID } from './types'

export const ChartEngine = { REDaror, REDAROR_EVENT_ID, GetDevicePixelRatio, GetfloatPrecision }

export { BuildMinuteCoordinate, IndexScript, REDaror, REDAROR_EVENT_ID }
export type * from './types'
