/*
 * Gives widgets access to this page's storage, stores, usage tracking and market services, on top
 * of what every window offers. Plates from the services pass through toSector, so widgets see
 * sector ids in one form.
 */
import { storage } from '@/app_shell/storage/pageStorage'
import { useCommonStore } from '@/app_shell/store/common'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { getZoneTime } from '@/app_shell/utils/dateUtils'
import { getCurrStockOptional } from '@/app_shell/utils/securities'
import { zuf } from '@/app_shell/zuf'
import { type Sector, sectorIdOf, type WidgetHost } from '@/components/common/host'
import type { PlateFilter, PlateInfo } from '@/contract/services/market'
import { windowHost } from './windowHost'

/**
 * The service phone and mail below are read once, while this module loads, so the client's
 * settings must be there by then.
 */
const { api } = zuf

const toSector = (plate: PlateInfo): Sector => ({
  ...plate,
  sectornum: sectorIdOf(plate.sectornum),
  parentsectornum: sectorIdOf(plate.parentsectornum),
})

/** What this page offers the widgets that stand on it. */
export const widgetHost: WidgetHost = {
  ...windowHost,
  store: (key, value) => storage.set(key, value),
  zoneTime: getZoneTime,
  customerServicePhone: api.client.settings.serviceContact.phone,
  customerServiceMail: api.client.settings.serviceContact.mail,
  trackButton: (text) => void usageTracker.trackMainButtonClick(text),
  trackMenu: (usage) => void usageTracker.trackEventBasicOperation({ ...usage }),
  selectTab(tab, title) {
    // The store is looked up at each call, not at load, when it might not exist yet.
    const common = useCommonStore()
    common.setSelectedTab(tab as Record<string, unknown>)
    common.commitSelectedTabNameObj(title as Record<string, unknown>)
  },

  isWatched: getCurrStockOptional,
  // The answer maps each code to its subscription id. These pairs are kept, so that the returned
  // function ends exactly the subscriptions made here.
  async subscribe(codes) {
    const slots = await api.fin.subscribe({ data: codes }, () => {})
    const data = Object.entries(slots).map(([code, subId]) => ({ code, subId }))
    return () => api.fin.unSubscribe({ data })
  },
  sectorChildren: async (sector, filter) =>
    (await api.fin.plate.getPlateChildById(sector, filter as PlateFilter[])).map(toSector),
  // Undefined when the service answers with an empty list.
  sectorInfo: async (sector) => (await api.fin.plate.getPlateInfoById(sector)).map(toSector)[0],
  findSectors: async (text) => (await api.fin.wizard.getSectorByName(text)).map(toSector),
}
