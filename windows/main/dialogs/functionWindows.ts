import { feedbackFunctionCode, imFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { zuf } from '@/app_shell/zuf'
import { getTemplate } from '../addresses/pageAddress'
import { functionByCommand } from '../rights/authorities'

/** The page of a function that does not open in a tab; its address is empty for whoever lacks the function. */
async function pageOfFunction(code: string) {
  const fn = functionByCommand(code)
  return { url: await getTemplate(fn?.functionParam ?? ''), code, functionId: fn?.id }
}

/** Shows the messages, or only loads their page for the first time that somebody wants them. */
export async function openImWindow(show = true) {
  const page = { ...(await pageOfFunction(imFunctionCode)), type: 'im', show }
  if (show) await zuf.api.platform.openPage({ ...page, title: '即时通讯' })
  else await zuf.api.platform.publish('page/im/open', page)
}

export const openFeedbackWindow = async () =>
  zuf.api.platform.publish('page/feedback/open', await pageOfFunction(feedbackFunctionCode))
