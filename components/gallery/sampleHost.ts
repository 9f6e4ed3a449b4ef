/*
 * Sets up a widget host from quiet defaults, sample sectors and a few fixed answers; of entries
 * with the same name, the later one wins.
 */
import { getZoneTime } from '@/app_shell/utils/dateUtils'
import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'
import { sectorServices } from './sampleData'

/** Gives the widgets what a page of the terminal would. */
export function useSampleHost() {
  setWidgetHost({
    ...quietHost,
    ...sectorServices,
    zoneTime: getZoneTime,
    customerServicePhone: '400-000-0000',
    customerServiceMail: 'service@devuzud.example',
    // The market is not looked at.
    isWatched: ({ prod_code }) => prod_code === '600000',
  })
}
