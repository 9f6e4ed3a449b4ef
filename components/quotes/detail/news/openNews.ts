import { useRootStore } from '@/app_shell/store/root'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { openMessageBox } from '@/components/common/dialogs/boxes'
import { fromJsonText } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import { kindNames, type NewsKind, type NewsListItem } from './kinds'

type Links = ReturnType<typeof useRootStore>['webServerObject']

/** Addresses come from a server: only those of the web are opened. */
const ifOfWeb = (address?: string) => (/^https?:\/\//i.test(address ?? '') ? address : undefined)

function addressOf(item: NewsListItem, kind: NewsKind, links: Links, themeType: string) {
  if (kind === 'news' && item.external) return ifOfWeb(item.url)
  const pages: Record<NewsKind, [string, Record<string, string | undefined>]> = {
    news: [`${links.newsLink}/newsentity`, { id: item.id }],
    notice: [links.noticeLink, { id: item.id, type: item.sourceName }],
    report: [links.reportLink, { researchId: item.researchId }],
  }
  const [page, fields] = pages[kind]
  const query = Object.entries({ ...fields, themeType }).map(
    ([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`,
  )
  return ifOfWeb(`${page}?${query.join('&')}`)
}

/** Where the user may read a report that its broker keeps, if anywhere. */
async function brokerAddress({ orgCode, researchUrl, source }: NewsListItem) {
  const user = await zuf.api.user.userInfo()
  const userId = user ? fromJsonText(user).userInfo.userId : undefined
  const answer = await zuf.api.fin.news.checkReportShow({ userId, orgCode, researchUrl, source })
  if (answer.code !== 200) throw new Error(`The check of a report answered ${answer.code}`)
  const access = answer.data as { isWhitelist?: boolean; citicsResearchUrl?: string }
  return access.isWhitelist ? ifOfWeb(access.citicsResearchUrl) : undefined
}

/** Shows an item in the detached window. */
export async function openHeadline(item: NewsListItem, kind: NewsKind, title: string) {
  const { theme, webServerObject } = useRootStore()
  const skin = theme === 'white' ? 'White' : 'Black'
  const url = addressOf(item, kind, webServerObject, skin)
  if (!url) return void openMessageBox({ message: '该资讯的地址无效' })
  // The window takes the colours of the page in it. Those of others know no skin.
  const themeColor = kind === 'news' && item.external ? 'White' : skin
  await zuf.api.platform.openPage({ url, title, needSetColor: false, isOpen: true, themeColor })
}

async function open(item: NewsListItem, kind: NewsKind, { prod_code, prod_name }: StockCodeKey) {
  const isKept = item.source === 'BR'
  const keptAt = isKept && kind === 'report' ? await brokerAddress(item) : undefined

  const moudle_name = kindNames[kind]
  const news_title = item.title ?? ''
  void zuf.api.sa.track({ eventName: 'stockoverview_info_click', moudle_name, news_title })

  if (!isKept) await openHeadline(item, kind, `公司${moudle_name}-${prod_code}[${prod_name}]`)
  else if (keptAt) await zuf.api.tool.openExternal(keptAt)
  else openMessageBox({ message: '暂无权限查看该研报' })
}

/** Shows an item of a security's list: a report that its broker keeps in the system's browser. */
export const openNews = (...subject: Parameters<typeof open>) =>
  open(...subject).catch((error: unknown) =>
    logFailure('An item of news could not be opened', error),
  )
