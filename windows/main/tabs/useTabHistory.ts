import { watch } from 'vue'
import { storage } from '@/app_shell/storage/pageStorage'
import { storageKeys } from '@/app_shell/storage/storageKeys'
import { debounce } from '@/app_shell/utils/timing'
import { tabList } from './mainTabs'

const RESTING_TIME = 500

/** Notes which functions are open. Addresses hold the user's token, so they are not written down. */
export function useTabHistory() {
  const { tabConfig } = tabList
  const write = debounce(() => {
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
  }, RESTING_TIME)

  watch(() => [tabConfig.showTabNumber, ...tabConfig.names.map(({ id, name }) => id + name)], write)
}
