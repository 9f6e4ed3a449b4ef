import { useRootStore } from '@/app_shell/store/root'

/** What the server list calls an address; empty without one. */
export const serverAddress = (entry: string) =>
  useRootStore().serverList.serverlist?.find(({ name }) => name === entry)?.value ?? ''
