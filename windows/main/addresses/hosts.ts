import { useRootStore } from '@/app_shell/store/root'

/** What the server list calls an address; empty without one. */
export const serverAddress = (entry: string) =>
  useRootStore().serverList.serverlist?.find(({ name }) => name === entry)?.value ?? ''

/** Any other scheme could run in this very page, which reaches every service. */
export const isPageAddress = (address: string) =>
  URL.canParse(address) && /^(https?|blob):$/.test(new URL(address).protocol)
