import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'
import { newsKinds, type NewsListKind, type TitleType } from './kinds'

/** The items of a list. The log tells of a bad answer and of an empty one. */
export async function loadList(titleType: TitleType) {
  const { operation, asked, hasNoStatus, itemsOf }: NewsListKind = newsKinds[titleType]
  const request = asked?.()
  const answer = await zuf.api.fin.news[operation](request)

  const named = request && !hasNoStatus ? `参数:${JSON.stringify(request)}` : '无参数'
  const noted = (problem: string) => `新闻模块：${titleType}${named}，${problem}`
  if (hasNoStatus ? !answer.data : answer.code !== 200) {
    const problem = noted(hasNoStatus ? '接口错误' : `接口请求错误，code：${answer.code}`)
    log(problem)
    throw new Error(problem)
  }

  const items = itemsOf(answer.data as never)
  if (!items.length) log(noted('列表长度:0'))
  return items
}
