import { isOwnSite } from '@/contract/hosts'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { readSignIn } from '../rights/authorities'
import { serverAddress } from './hosts'
import { noteSecrets } from './secrets'
import { replaceTemp, type TemplateValues } from './template'

const NODE = '/{$nodeid}'

/** The skin as pages of the web know it. */
export const currentTheme = () => (useRootStore().theme === 'white' ? 'light' : 'dark')

/** What every page may want to know. */
async function commonValues(): Promise<TemplateValues> {
  const [{ access_token, loginAppKey, userInfo }, version] = await Promise.all([
    readSignIn(),
    zuf.api.tool.getVersion(),
  ])
  const { mac, platform, release, timezone } = zuf.api.os.getSystemInfo()
  noteSecrets(access_token, loginAppKey)
  const webserver = serverAddress('Web')
  return {
    'server.address': '暂时没获取',
    'server.name': '暂时没获取',
    'os.mac': mac,
    'os.type': platform,
    'os.version': release,
    'os.timezone': timezone,
    'app.version': version,
    'app.name': 'devuzud',
    'app.domain': serverAddress('domain'),
    'app.domain2': serverAddress('domain2'),
    'user.token': access_token,
    'user.name': userInfo.email || userInfo.loginName || userInfo.mobile,
    'user.nickname': userInfo.userName,
    userid: userInfo.userId,
    loginAppKey,
    skin: currentTheme(),
    webserver,
  }
}

/** The security, and the section, that a research page shall open with. */
export interface ResearchTarget {
  gilcode?: string
  nodeid?: string
}

/** Fills the address of one of the user's functions. */
export async function getTemplate(template: string, { gilcode, nodeid }: ResearchTarget = {}) {
  const address = nodeid ? template : template.replace(NODE, '')
  return replaceTemp(address, { ...(await commonValues()), gilcode, nodeid })
}

/** An address that a page asks for is filled only for our own sites: it could carry the user's token away. */
export async function getRequestedAddress(address: string) {
  const filled = address.includes('{$') ? await getTemplate(address) : address
  const { webDomains } = zuf.api.client.settings
  return isOwnSite(filled, useRootStore().serverList, webDomains) ? filled : address
}
