import { reactive } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { shortLineLayouts, type Layout, type Ticks } from './vocabulary'

export interface ShortLineSettings {
  /** Nothing until a choice was saved. */
  stream?: Ticks
  plate?: Ticks
  shortLineSetting: Layout
}

const storedTicks = (key: string) =>
  useStored<Ticks | undefined>(key, undefined, { accepts: Array.isArray })

/** What is assigned to a member is stored. */
export const useShortLineSettings = (): ShortLineSettings =>
  reactive({
    stream: storedTicks('stream'),
    plate: storedTicks('plate'),
    shortLineSetting: useStored<Layout>('shortLineSetting', 'tiled', {
      accepts: (layout) => layout in shortLineLayouts,
    }),
  })
