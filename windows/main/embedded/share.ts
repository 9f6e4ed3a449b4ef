/*
 * Describes the tab in view as a function code with a `param` list, so that another user's
 * terminal can open the same, and publishes it to the chat. Personal tabs are refused first; for
 * the rest the kind of tab decides what the list holds. The order within the list is a contract
 * with `openForPage`, which reads it by position.
 */
import type { Topics } from '@/contract/topics'
import {
  BUILT_IN_HOME,
  DEEP_MATERIAL,
  HOME_PAGE,
  MULTIPLE_SECURITIES,
  QUOTE,
} from '@/app_shell/functions/functionCodes'
import { subjectStores, securityShownBy } from '@/app_shell/jumps/subjects'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { withoutSecrets } from '../addresses/secrets'
import { openImWindow } from '../dialogs/functionWindows'
import { functionByCommand } from '../rights/authorities'
import { tabList } from '../tabs/mainTabs'
import type { Tab } from '../tabs/tab'

type Share = Topics['page/im/share']
type Target = Omit<Share, 'title'>

/** Tabs that show what is the user's own. */
const isPersonal = ({ code, name }: Tab) =>
  code === BUILT_IN_HOME || code === MULTIPLE_SECURITIES || (code === HOME_PAGE && name === '首页')

async function researchOf({ f9config, deepMaterial = {} }: Tab): Promise<Target> {
  // Without `f9config` the security stands in `deepMaterial` already and needs no lookup; the
  // market code is passed on as it is.
  if (!f9config) {
    const { funcID = '', code, hqMarketCode } = deepMaterial
    return { functionCode: funcID, param: ['QuoteF9', code, hqMarketCode] }
  }
  const [found] = await zuf.api.fin.plate.getSecurityByGilCode(f9config.gilcode)
  // The rejection runs through `shareOf` to `handleShare`, so nothing is published for an unknown
  // security.
  if (!found) throw new Error(`There is no security ${f9config.gilcode}`)
  return {
    functionCode: f9config.functionCode,
    param: ['QuoteF9', found.prod_code, found.finance_mic],
  }
}

async function targetOf(tab: Tab): Promise<Target> {
  const { code, name, url = '', functionCode = '', functionParam } = tab
  // Tested before the codes, because a page is known by its address and its `code` may be empty.
  if (tab.isThird) return { functionCode: 'newtab', param: [withoutSecrets(url), name] }
  if (code === DEEP_MATERIAL) return researchOf(tab)
  // Tabs that show no security repeat their own function and parameter. The others ask for the
  // security shown at this moment, which may have changed since the tab was opened.
  if (code !== QUOTE && !subjectStores[code]) return { functionCode, param: [functionParam, name] }
  const { prod_code, finance_mic, hq_type_code, prod_name } = securityShownBy(code)
  // The market is joined as in "XSHE.ESA.M", the form that `readSubject` splits again.
  return {
    functionCode: functionByCommand(code)?.functionCode ?? functionCode,
    param: [prod_code, `${finance_mic}.${hq_type_code}`, prod_name],
  }
}

/** What somebody else needs to open the same; nothing for a tab that is not for sharing. */
export const shareOf = async (tab: Tab, title: string): Promise<Share | undefined> =>
  isPersonal(tab) ? undefined : { ...(await targetOf(tab)), title }

/** Hands the tab in view to the chat page. */
export async function handleShare() {
  const tab = tabList.selected.value
  const share = tab && (await shareOf(tab, tabList.titleOf(tab.id)!.name))
  // Reached both without a selected tab and with a personal one.
  if (!share) return void showMessageBox({ message: '当前页面不支持分享。', time: 5 })
  // Awaited before the topic is published: if the chat window fails to open, nothing is sent.
  await openImWindow()
  await zuf.api.platform.publish('page/im/share', share)
}
