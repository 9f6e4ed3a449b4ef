import type { WidgetHost } from './host'

const nothing = () => {}

/** For widgets outside the terminal, in the gallery and in tests: nobody listens, and there is nothing to find. */
export const quietHost: WidgetHost = {
  platform: async () => '',
  watchFullScreen: () => nothing,
  publish: nothing,
  channel: { publish: nothing, subscribe: () => nothing },
  store: nothing,
  zoneTime: () => '',
  trackButton: nothing,
  trackMenu: nothing,
  selectTab: nothing,
  customerServicePhone: '',
  customerServiceMail: '',
  isWatched: () => false,
  subscribe: async () => nothing,
  sectorChildren: async () => [],
  sectorInfo: async () => undefined,
  findSectors: async () => [],
}
