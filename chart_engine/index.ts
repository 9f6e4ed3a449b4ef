import { REDaror } from './facade/redaror'
import { GetfloatPrecision } from './format/precision'
import { GetDevicePixelRatio } from './pixel'
import { REDAROR_EVENT_ID } from './types'

export const ChartEngine = { REDaror, REDAROR_EVENT_ID, GetDevicePixelRatio, GetfloatPrecision }

export { REDaror, REDAROR_EVENT_ID }
export type * from './types'
