import { useRootStore } from '@/app_shell/store/root'
import { log } from '@/app_shell/utils/commonUtils'
import { failureText } from '@/app_shell/utils/failureText'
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

const skinWord = () => (useRootStore().theme === 'white' ? 'White' : 'Black')
const INVALID_ADDRESS = '该资讯的地址无效'

async function open(item: NewsListItem, kind: NewsKind, { prod_code, prod_name }: StockCodeKey) {
  const { webServerObject } = useRootStore()
  const themeColor = skinWord()
  const isKept = item.source === 'BR'
  const own = isKept ? undefined : addressOf(item, kind, webServerObject, themeColor)
  const url = isKept && kind === 'report' ? await brokerAddress(item) : own

  const moudle_name = kindNames[kind]
  const news_title = item.title ?? ''
  void zuf.api.sa.track({ eventName: 'stockoverview_info_click', moudle_name, news_title })

  if (!url) openMessageBox({ message: isKept ? '暂无权限查看该研报' : INVALID_ADDRESS })
  else if (isKept) await zuf.api.tool.openExternal(url)
  else {
    const title = `公司${moudle_name}-${prod_code}[${prod_name}]`
    await zuf.api.platform.openPage({ url, title, needSetColor: false, isOpen: true, themeColor })
  }
}

/** Shows an item in the detached window; a broker's report in the system's browser. */
export const openNews = (...subject: Parameters<typeof open>) =>
  open(...subject).catch((error: unknown) =>
    log(`An item of news could not be opened: ${failureText(error)}`, 'error'),
  )

/** Shows an item of a whole market's list in the detached window. */
export async function openHeadline(item: NewsListItem, kind: NewsKind, title: string) {
  const skin = skinWord()
  const url = addressOf(item, kind, useRootStore().webServerObject, skin)
  if (!url) return void openMessageBox({ message: INVALID_ADDRESS })
  // The window takes the colours of the page in it. Those of others know no skin.
  const themeColor = kind === 'news' && item.external ? 'White' : skin
  await zuf.api.platform.openPage({ url, title, needSetColor: false, isOpen: true, themeColor })
}
