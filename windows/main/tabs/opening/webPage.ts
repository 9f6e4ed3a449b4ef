import { isPageAddress } from '@/app_shell/embedded/pages'
import { getRequestedAddress, getTemplate } from '../../addresses/pageAddress'
import { NEW_TAB } from '../tab'
import type { TabPlan, Wish } from './wish'

/** Pages that several functions share load again for each of them. */
const SHARED = 'commonTab=true'

const pathOf = (address: string) => address.split('?')[0]!

/** A page that somebody names by its address. */
export async function planWebPage({ url: wanted = '', name, fn }: Wish): Promise<TabPlan> {
  const url = await getRequestedAddress(wanted)
  if (!isPageAddress(url)) throw new Error(`This is not the address of a page: ${pathOf(wanted)}`)
  const isShared = url.includes(SHARED)
  return {
    name: name || fn?.functionName || NEW_TAB,
    fits: (tab) =>
      isShared ? !!tab.url?.includes(SHARED) && pathOf(tab.url) === pathOf(url) : tab.url === url,
    initial: { url, isThird: !fn, showSpin: fn?.showSpin !== false },
    content: isShared ? { url } : {},
  }
}

/** Pages that show what has changed since, so they load whenever they are opened. */
const alwaysNew = new Set(['宏观行业数据浏览器', '债券计算器'])

/** The page of one of the user's functions. */
export async function planFunctionPage(wish: Wish): Promise<TabPlan> {
  const { fn, name, params, target, subject } = wish
  if (!fn?.functionParam) throw new Error(`The function ${wish.code} has no page`)
  const wanted = { gilcode: subject?.gilcode, nodeid: target?.$nodeid }
  const url = await getTemplate(fn.functionParam, wanted)
  const renews = target !== undefined || alwaysNew.has(fn.functionName)
  return {
    name: name ?? fn.functionName,
    fits: (tab) => tab.functionCode === fn.functionCode,
    initial: { url, functionParam: fn.functionParam, showSpin: fn.showSpin !== false },
    content: { ...(renews && { url }), ...(params !== undefined && { params }) },
  }
}
