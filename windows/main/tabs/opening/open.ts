import { isWeb } from '@/app_shell/flags'
import type { Jump } from '@/app_shell/jumps/order'
import type { TabList } from '../tabList'
import { actions } from './actions'
import { isResearch, planResearch } from './research'
import { namesSecurity, showSecurity } from './security'
import { show } from './show'
import { isView, planView } from './view'
import { planFunctionPage, planWebPage } from './webPage'
import type { TabPlan, Wish } from './wish'

interface Way {
  when: (wish: Wish) => boolean
  open: (wish: Wish, jump: Jump, list: TabList) => unknown
}

/** A terminal that is itself served unencrypted can show its own site's pages. */
const isPlain = (url: string) => url.startsWith('http:') && !url.startsWith(`${location.origin}/`)

/** A browser shows no plain page inside a secure one, and some functions want a window of their own. */
const needsWindow = ({ fn, anyTab }: Wish, url: string) =>
  isWeb && !!fn && (fn.flag === 1 || (!anyTab && isPlain(url)))

const inTab =
  (makePlan: (wish: Wish) => TabPlan | Promise<TabPlan>): Way['open'] =>
  async (wish, jump, list) => {
    const plan = await makePlan(wish)
    const url = plan.content.url ?? plan.initial?.url
    if (url && needsWindow(wish, url)) return window.open(url)
    // Tabs may have come and gone while the plan was made: only now is the list looked at.
    return show(list, wish, plan, jump)
  }

/** The first way that fits is taken. */
const ways: Way[] = [
  { when: ({ code }) => code in actions, open: (wish) => actions[wish.code]!(wish) },
  { when: namesSecurity, open: showSecurity },
  { when: isResearch, open: inTab(planResearch) },
  { when: ({ url }) => !!url, open: inTab(planWebPage) },
  { when: isView, open: inTab(planView) },
  { when: () => true, open: inTab(planFunctionPage) },
]

export const open = async (list: TabList, wish: Wish, jump: Jump) =>
  ways.find(({ when }) => when(wish))!.open(wish, jump, list)
