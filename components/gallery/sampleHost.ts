import { setWidgetHost } from '@/components/common/host'

export function useSampleHost() {
  const format = (timeZone: string) =>
    new Intl.DateTimeFormat('en-US', {
      timeZone,
      month: '2-digit',
      day: '2-digit',
      hour: '2-digit',
      minute: '2-digit',
      second: '2-digit',
      hourCycle: 'h23',
    })
  setWidgetHost({
    zoneTime: (zone) => format(zone).format().replace(',', ''),
    customerServicePhone: '400-000-0000',
  })
}
