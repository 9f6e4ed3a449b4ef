import type { MainSite } from '@/contract/servers'
import type { InstallationSettings, SiteSettings } from '@/contract/settings'

interface SiteRow {
  id: keyof InstallationSettings['sites']
  name: string
  title?: string
  tag: string
  testOnly: boolean
}

const rows: SiteRow[] = [
  { id: '3', name: 'ZB1', tag: '3', testOnly: true },
  { id: '4', name: 'ZB1', title: '北京站', tag: '0', testOnly: false },
  { id: '5', name: 'SH1', title: '上海站', tag: '1', testOnly: true },
  { id: '2', name: 'ZB1', title: '国产化', tag: '2', testOnly: true },
]

/** The main sites that a user may choose; those without an address are served by the local back end. */
export async function listMainSites(
  { sites, testSiteName }: InstallationSettings,
  isTest: boolean,
  localSite: () => Promise<SiteSettings>,
): Promise<MainSite[]> {
  const shown = rows.filter((row) => isTest || !row.testOnly)
  return Promise.all(
    shown.map(async ({ id, name, title, tag }) => {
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
