import {
  addressIn,
  type MainSite,
  type NetworkConfig,
  noProxy,
  type ProxySetting,
  readServers,
  type ServerEntry,
  type ServerList,
} from '@/contract/servers'
import { isRecord, toJsonText } from '@/contract/kinds'
import { parseRecord } from '@/contract/parseRecord'
import { localBackend } from '../../localBackend'
import { known } from '../../runtime/bridge/members'
import { tellServers } from '../../runtime/listed'
import { logger } from '../../runtime/logger'
import { net } from '../../runtime/net'
import { os } from '../../runtime/os'
import { reveal } from '../../runtime/secrets'
import { storage } from '../../runtime/storage'
import { updater } from '../../runtime/updater'
import { settings } from '../../settings'
import { listMainSites } from './sites'

export const PRODUCT_CODE = 'VAZE_VU'

const [getMainSiteServers, setMainSiteServers] = known(toJsonText<MainSite[]>([]))
export { getMainSiteServers }

let table: Promise<MainSite[]> | undefined

/** Settled once. A local back end that did not start is tried again. */
function mainSites() {
  table ??= os
    .isTest()
    .then((isTest) => listMainSites(settings(), isTest, localBackend))
    .then((sites) => {
      setMainSiteServers(toJsonText(sites))
      return sites
    })
  table.catch(() => (table = undefined))
  return table
}

/** A damaged proxy setting counts as none: it would keep the user out. */
function readProxy(proxy: unknown): ProxySetting {
  if (!isRecord(proxy) || typeof proxy.server !== 'string') return noProxy()
  const password = typeof proxy.password === 'string' ? reveal(proxy.password) : ''
  return { ...noProxy(), ...proxy, password }
}

/** The main site and the proxy that the user chose. */
export async function getNetwork(): Promise<Required<NetworkConfig>> {
  const [sites, stored] = await Promise.all([mainSites(), storage.get('system.network')])
  const config = parseRecord<NetworkConfig>(stored)
  const { mainSite } = config
  const chosen =
    sites.find((site) => site['@Id'] === mainSite?.['@Id']) ??
    // In a browser: the site that has served the page.
    sites.find((site) => site['@Server'] === globalThis.location?.hostname) ??
    sites[0]!
  return { mainSite: chosen, proxy: readProxy(config.proxy) }
}

interface ServerListReply {
  data?: unknown
}

async function getServerlist(site: MainSite): Promise<ServerListReply> {
  const address = `${site['@Protocol']}://${site['@Server']}:${site['@Port']}${site['@Url']}`
  try {
    return await net.fetch<ServerListReply>(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({
        ServerNum: `ServerList_Test${site['@Tag']}`,
        productCode: PRODUCT_CODE,
      }),
      type: 'json',
    })
  } catch (error) {
    void logger.error(`${address} 接口请求错误 ${(error as Error).message}`)
    throw error
  }
}

/** Fetches the addresses of all services from a main site. A failure leaves the stored list as it was. */
export async function updateServerlist(site: MainSite): Promise<ServerList> {
  const list = readServers((await getServerlist(site)).data)
  if (!list.serverlist.length) throw new Error(`${site['@Desc']} sent no server list`)
  // A disk that refuses it is no reason to keep the user out: the store holds it until the end.
  await storage.set('serverlist', JSON.stringify(list)).catch(logger.error)
  tellServers(list)
  return list
}

/** Applies the user's proxy first: the main site may be reachable through it alone. */
export async function init(): Promise<ServerList> {
  const { mainSite, proxy } = await getNetwork()
  if (!proxy.type) {
    await net.emptyProxy()
    await updater.emptyProxy()
  } else {
    await net.setProxy(proxy)
    await updater.setProxy(proxy)
  }
  return updateServerlist(mainSite)
}

/** Takes the address of updates from a server list. @public */
export async function setUpdateServer(servers: ServerEntry[]) {
  const feed = addressIn({ serverlist: servers }, 'MacUpdate')
  if (!feed) return
  await updater.setFeed({ path: feed })
  await storage.set('feedUrl', feed)
}
