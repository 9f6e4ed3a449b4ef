import { useRootStore } from '@/app_shell/store/root'
import { addressIn, type ServiceName } from '@/contract/servers'

/** What the server list calls an address; empty without one. */
export const serverAddress = (service: ServiceName) =>
  addressIn(useRootStore().serverList, service) ?? ''
