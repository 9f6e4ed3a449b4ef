import type { MainSite } from '@/contract/servers'
import type { InstallationSettings, SiteSettings } from '@/contract/settings'

interface SiteRow {
  id: keyof InstallationSettings['sites']
  name: string
  title?: string
  tag: string
  /** Where users find the site, besides test environments. */
  shown?: 'everywhere' | 'in its own pages'
}

const rows: SiteRow[] = [
  { id: '3', name: 'ZB1', tag: '3' },
  { id: '4', name: 'ZB1', title: '北京站', tag: '0', shown: 'everywhere' },
  { id: '5', name: 'SH1', title: '上海站', tag: '1', shown: 'in its own pages' },
  { id: '2', name: 'ZB1', title: '国产化', tag: '2', shown: 'in its own pages' },
]

/** Whether this is a browser, and the site has served it the page. */
const isServing = (site?: SiteSettings) =>
  globalThis.location?.protocol === 'https:' && site?.host === globalThis.location.hostname

/** The main sites that a user may choose; those without an address are served by the local back end. */
export async function listMainSites(
  { sites, testSiteName }: InstallationSettings,
  isTest: boolean,
  localSite: () => Promise<SiteSettings>,
): Promise<MainSite[]> {
  const listed = rows.filter(
    ({ id, shown }) => isTest || shown === 'everywhere' || (shown && isServing(sites[id])),
  )
  return Promise.all(
    listed.map(async ({ id, name, title, tag }) => {
      const { protocol, host, port } = sites[id] ?? (await localSite())
      return {
        '@Id': id,
        '@Name': name,
        '@Desc': title ?? testSiteName,
        '@Server': host,
        '@Port': String(port),
        '@Url': '/usercenter/auth/zd/serverlist',
        '@Tag': tag,
        '@Protocol': protocol,
      }
    }),
  )
}
