import { getGilCodeMap } from '@/app_shell/jumps/f9'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'
import { recordsIn } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import { kindNames, type NewsListItem, type NewsParams } from './kinds'

const operations = { news: 'stockNewsInfo', notice: 'noticeInfo', report: 'stockReport' } as const

/** The newest items about a security. */
export async function loadNews(security: StockCodeKey, { titleType, newsNumber }: NewsParams) {
  const { gilCode } = await getGilCodeMap(security)
  // Asked without one, the service would answer the news of the whole market.
  if (!gilCode) return []

  const simple = titleType === 'report' && { responseSimple: 1 }
  const asked = { gilCode, pageNo: 1, pageSize: newsNumber, ...simple }
  const answer = await zuf.api.fin.news[operations[titleType]](asked)
  const request = `首页${kindNames[titleType]}列表接口参数：${JSON.stringify(asked)}`
  if (answer.code !== 200) throw new Error(`${request}，错误代码：${answer.code}`)

  // A service may leave an empty list out.
  const items = recordsIn((answer.data as { dataList?: NewsListItem[] } | null)?.dataList)
  const found = titleType === 'news' ? `接口数据：${JSON.stringify(answer)}` : '列表长度：0'
  if (!items.length) log(`${request}，${found}`)
  return items
}
