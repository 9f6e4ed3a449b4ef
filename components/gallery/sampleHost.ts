import { setWidgetHost } from '@/components/common/host'
import { quietHost } from '@/components/common/quietHost'
import { sectorServices } from './sampleData'

function zoneTime(timeZone: string) {
  const two = '2-digit'
  return new Date()
    .toLocaleString('en-US', {
      timeZone,
      month: two,
      day: two,
      hour: two,
      minute: two,
      second: two,
      hourCycle: 'h23',
    })
    .replace(',', '')
}

/** Gives the widgets what a page of the terminal would. */
export function useSampleHost() {
  setWidgetHost({
    ...quietHost,
    ...sectorServices,
    zoneTime,
    customerServicePhone: '400-000-0000',
    customerServiceMail: 'service@devuzud.example',
    isWatched: ({ prod_code }) => prod_code === '600000',
  })
}
