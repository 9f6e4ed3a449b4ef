import { feedbackFunctionCode, imFunctionCode } from '@/app_shell/functions/functionCodeTables'
import { zuf } from '@/app_shell/zuf'
import { getTemplate } from '../addresses/pageAddress'
import { withoutSecrets } from '../addresses/secrets'
import { functionByCommand } from '../rights/authorities'

/** The page of a function that does not open in a tab; its address is empty for whoever lacks the function. */
async function pageOfFunction(code: string) {
  const fn = functionByCommand(code)
  return { url: await getTemplate(fn?.functionParam ?? ''), code, functionId: fn?.id }
}

/** Shows the messages, or only loads their page for the first time that somebody wants them. */
export async function openImWindow(show = true) {
  const address = await pageOfFunction(imFunctionCode)
  const request = { ...address, page: withoutSecrets(address.url), type: 'im', show }
  if (show) await zuf.api.platform.openPage({ ...request, title: '即时通讯' })
  else await zuf.api.platform.publish('page/im/open', request)
}

export const openFeedbackWindow = async () =>
  zuf.api.platform.publish('page/feedback/open', await pageOfFunction(feedbackFunctionCode))
