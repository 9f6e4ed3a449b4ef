import { watchPostEffect } from 'vue'
import { storage } from '@/app_shell/storage/pageStorage'
import { storageKeys } from '@/app_shell/storage/storageKeys'
import { tabList } from './mainTabs'

/** Notes which functions are open. Addresses hold the user's token, so they are not written down. */
export function useTabHistory() {
  const { tabConfig } = tabList
  watchPostEffect(() => {
    const tabs = tabConfig.tabs.map(({ id, code, functionCode, functionParam }) => ({
      id,
      code,
      functionCode,
      functionParam,
    }))
    storage.set(storageKeys.historyTabs, tabs)
    const names = tabConfig.names.map(({ id, name, code }) => ({ id, name, code }))
    storage.set(storageKeys.historyNames, names)
    storage.set(storageKeys.showTabNumber, tabConfig.showTabNumber)
  })
}
