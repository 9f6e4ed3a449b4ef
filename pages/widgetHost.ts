import { ifWindowMax } from '@/app_shell/flags'
import { storage } from '@/app_shell/storage/pageStorage'
import { useCommonStore } from '@/app_shell/store/common'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { getZoneTime } from '@/app_shell/utils/dateUtils'
import { getCurrStockOptional } from '@/app_shell/utils/securities'
import { zuf } from '@/app_shell/zuf'
import type { Sector, WidgetHost } from '@/components/common/host'
import type { PlateFilter, PlateInfo } from '@/contract/services/market'
import { edition } from '@/windows/login/edition'

const { channel, api } = zuf
const { platform, os } = api

function watchFullScreen(listener: (fullScreen: boolean) => void) {
  let isWatched = true
  const report = (fullScreen: boolean) => () => isWatched && listener(fullScreen)
  void platform.getWindowById(zuf.id).then((ownWindow) => {
    void ownWindow?.on('enter-full-screen', report(true))
    void ownWindow?.on('leave-full-screen', report(false))
  })
  return () => void (isWatched = false)
}

const toSector = (plate: PlateInfo): Sector => ({
  ...plate,
  sectornum: Number(plate.sectornum),
  parentsectornum: Number(plate.parentsectornum),
})

/** What this page offers the widgets that stand on it. */
export const widgetHost: WidgetHost = {
  platform: async () => os.getSystemInfo().platform,
  watchFullScreen: ifWindowMax ? watchFullScreen : () => () => undefined,
  publish: (topic, data) => void platform.publish(topic, ...([data] as never)),
  channel: {
    publish: (topic, ...data) => channel.publish(topic, ...data),
    subscribe(topic, handler) {
      const slot = channel.subscribe(topic, handler)
      return () => channel.unSubscribe(topic, slot)
    },
  },
  store: (key, value) => storage.set(key, value),
  zoneTime: getZoneTime,
  customerServicePhone: edition.servicePhone,
  customerServiceMail: edition.serviceMail,
  trackButton: (text) => void usageTracker.trackMainButtonClick(text),
  trackMenu: (usage) => void usageTracker.trackEventBasicOperation({ ...usage }),
  selectTab(tab, title) {
    const common = useCommonStore()
    common.setSelectedTab(tab as Record<string, unknown>)
    common.commitSelectedTabNameObj(title as Record<string, unknown>)
  },

  isWatched: getCurrStockOptional,
  async subscribe(codes) {
    const slots = await api.fin.subscribe({ data: codes }, () => {})
    const data = Object.entries(slots).map(([code, subId]) => ({ code, subId }))
    return () => api.fin.unSubscribe({ data })
  },
  sectorChildren: async (sector, filter) =>
    (await api.fin.plate.getPlateChildById(sector, filter as PlateFilter[])).map(toSector),
  sectorInfo: async (sector) => (await api.fin.plate.getPlateInfoById(sector)).map(toSector)[0],
  findSectors: async (text) => (await api.fin.wizard.getSectorByName(text)).map(toSector),
}
