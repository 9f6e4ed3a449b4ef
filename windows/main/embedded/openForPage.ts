/*
 * Turns what an embedded page or a share asks for into a tab or view of the main window. The
 * function code is looked up among the user's functions, and the functionCmd of the one found
 * picks the branch. Each branch reshapes the loosely typed `param` into what its opener takes,
 * since pages send arrays, objects or nothing.
 */
import { QUOTE, WEB_PAGE } from '@/app_shell/functions/functionCodes'
import type { FunctionData } from '@/contract/account'
import type { Topics } from '@/contract/topics'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { openView } from '@/app_shell/jumps/jumps'
import { subjectStores } from '@/app_shell/jumps/subjects'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { zuf } from '@/app_shell/zuf'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { functionByCode } from '../rights/authorities'
import { openFunction, openTab } from '../tabs'

type Request = Topics['webviewOpenPage']

/** ["600000", "XSHG.ESA.M", "name"]: the name may be older than the one we know. */
async function readSubject([code, market, name]: unknown[]) {
  const type = splitMarketCode(String(market))
  const key = `${code}.${type.finance_mic}`
  // A failed lookup counts as an empty list, so the view still opens, under the name that came
  // with the request.
  const [found] = await zuf.api.fin.plate.getSecurityByHsCode(key).catch(() => [])
  const prod_name = found?.prod_name ?? String(name ?? '')
  return { security: { prod_code: String(code), ...type, prod_name } }
}

const keyOf = (code: unknown, market: unknown) => `${code}.${rootOf(String(market))}`

function openQuote(fn: FunctionData, param: unknown) {
  if (Array.isArray(param))
    return openFunction(fn, { target: { $hscode: keyOf(param[0], param[1]) } })
  // An object names its security itself, by `hscode` or `gilcode`; a missing param leaves both
  // undefined.
  const { hscode, gilcode, sectorname } = (param ?? {}) as Record<string, string | undefined>
  openFunction(fn, { target: { $hscode: hscode, $gilcode: gilcode } })
  if (sectorname) useQuotesStore().setMarketData({ name: sectorname, items: [] })
}

function openWebPage(fn: FunctionData, param: unknown) {
  const [kind, code, market] = Array.isArray(param) ? param : []
  // A share of research is ['QuoteF9', '600519', 'XSHG'] and becomes $hscode "600519.XSHG"; other
  // params go on as they are.
  const target = kind === 'QuoteF9' ? { $hscode: `${code}.${market}` } : param
  openFunction(fn, { target: (target ?? {}) as object })
}

/** Opens a function that an embedded page names; one that the user does not have stays closed. */
export function openForPage({ functionCode, param, title }: Request) {
  const fn = functionByCode(functionCode)
  if (!fn) {
    // A share names the page by its address and its name.
    const [url, name] = [param].flat()
    // 'newtab' is the one code that works without a matching function. `flat` lets the address
    // come alone or in a list with its name.
    if (functionCode === 'newtab')
      openTab({ isThird: true, title: title ?? (name as string | undefined), url: String(url) })
    return
  }
  // The order matters: a command of `subjectStores` without an array names no security, so it
  // falls through to the component tabs and then to the plain function.
  if (fn.functionCmd === WEB_PAGE) openWebPage(fn, param)
  else if (fn.functionCmd === QUOTE) openQuote(fn, param)
  else if (fn.functionCmd in subjectStores && Array.isArray(param))
    void openView(fn.functionCmd, readSubject(param))
  else if (fn.functionCmd in functionComponentMap) openTab({ code: fn.functionCmd, params: fn })
  else openFunction(fn)
}
