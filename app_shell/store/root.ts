import { defineStore } from 'pinia'
import {
  addressIn,
  type MainSite,
  type NetworkConfig,
  noProxy,
  type ProxySetting,
  type ServerList,
} from '@/contract/servers'
import { changeThirdTheme } from '../embedded/pages'
import { storage } from '../storage/pageStorage'
import { storageKeys } from '../storage/storageKeys'
import { zuf } from '../zuf'
import {
  defaultSettings,
  loadSettings,
  saveSettingPart,
  textSizeOf,
  type AppearanceSetting,
  type BasicSetting,
  type BusinessSetting,
  type Skin,
} from './settings'

const zoomRatios: Partial<Record<string, number>> = { large: 1.15, superLarge: 1.3 }

/** A skin that the user tries out for a moment is not worth a write. */
const SKIN_WRITE_DELAY = 1_000

/** What the whole page shares: the connection and the user's settings. */
export const useRootStore = defineStore('root', {
  state: () => ({
    proxy: noProxy() as ProxySetting,
    mainSite: {} as MainSite,
    serverList: {} as Partial<ServerList>,
    ...defaultSettings(),
  }),

  getters: {
    riseColor: ({ appearance }) => appearance.riseColor,
    fontLevel: ({ appearance }) => appearance.fontLevel,
    textSize: ({ appearance }) => textSizeOf(appearance),
    zoomRatio: ({ appearance }) => zoomRatios[appearance.zoom ?? ''] ?? 1,
    isBJTime: ({ business }) => business.timezone === 'beijin',
    isAddStockByPush: ({ business }) => business.position === 'below',
    /** Pages of the web site that news and notices open. */
    webServerObject({ serverList }) {
      const site = addressIn(serverList, 'Web') ?? ''
      const information = `${site}/information/#/information`
      return {
        newsLink: `${information}/newsDetail`,
        noticeLink: `${information}/bulletin/bulletinDetail`,
        reportLink: `${information}/reports/stockDetail`,
      }
    },
  },

  actions: {
    /** Takes over the settings of the signed-in user. */
    async initSettingState() {
      const settings = await loadSettings()
      if (!settings) return
      // Whole members: what a stored one lacks is not filled in.
      for (const part of ['appearance', 'business', 'basic', 'theme'] as const) {
        if (settings[part]) Object.assign(this, { [part]: settings[part] })
      }
      this.rememberSkin()
    },

    /** Shows a skin without storing it. */
    commitTheme(theme: Skin) {
      this.theme = theme
      void zuf.api.platform.setThemeInfo(theme)
      changeThirdTheme(theme)
    },

    setTheme(theme: Skin) {
      this.commitTheme(theme)
      setTimeout(() => void saveSettingPart('theme', theme), SKIN_WRITE_DELAY)
      this.rememberSkin()
    },

    /** For pages that start before anybody has signed in. */
    rememberSkin() {
      void storage.keep('loginTheme', this.theme)
    },

    setAppearance(appearance: AppearanceSetting) {
      this.appearance = appearance
      void saveSettingPart('appearance', appearance)
    },

    setBasic(basic: BasicSetting) {
      this.basic = basic
      void saveSettingPart('basic', basic)
    },

    setBusiness(business: BusinessSetting) {
      this.business = business
      void saveSettingPart('business', business)
    },

    /** Resolves when the choice is stored; the main process then applies it. */
    async setNetwork({ mainSite, proxy }: Required<NetworkConfig>) {
      this.mainSite = mainSite
      this.proxy = proxy
      const password = await zuf.api.tool.protect(proxy.password ?? '')
      const stored: NetworkConfig = { mainSite, proxy: { ...proxy, password } }
      await zuf.api.storage.set(storageKeys.network, JSON.stringify(stored))
      await zuf.api.platform.publish('networkChanged')
    },

    setServerList(serverList: ServerList) {
      this.serverList = serverList
    },
  },
})
