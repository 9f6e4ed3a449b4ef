import { useStored } from '@/app_shell/storage/useStored'
import { Measure, measureNames } from './codes'

/** Whether a chart shows yields or net prices: each user's own choice, under the chart's name. */
export const useMeasure = (storageKey: string | undefined) =>
  useStored<Measure>(storageKey, Measure.Yield, {
    per: 'user',
    accepts: (stored) => stored in measureNames,
  })
