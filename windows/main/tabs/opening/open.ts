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
  open: (wish: Wish, list: TabList) => unknown
}

const inTab =
  (plan: (wish: Wish) => TabPlan | Promise<TabPlan>): Way['open'] =>
  async (wish, list) =>
    // Tabs may come and go while the plan is made: only then is the list looked at.
    show(list, wish, await plan(wish))

/** The first way that fits is taken. */
const ways: Way[] = [
  { when: ({ code }) => code in actions, open: (wish) => actions[wish.code]!(wish) },
  { when: namesSecurity, open: showSecurity },
  { when: isResearch, open: inTab(planResearch) },
  { when: ({ url }) => !!url, open: inTab(planWebPage) },
  { when: isView, open: inTab(planView) },
  { when: () => true, open: inTab(planFunctionPage) },
]

export const open = async (list: TabList, wish: Wish) =>
  ways.find(({ when }) => when(wish))!.open(wish, list)
