/*
 * Brings menu entries, functions and requests for a tab into the one form that the planning of
 * tabs understands. Menu entries and functions go through `wishOfFunction`, requests through
 * `wishOfRequest`, which hands pages of the web on to `wishOfPage`. Nothing is opened here.
 */
import {
  HOME_PAGE,
  MULTIPLE_SECURITIES,
  SIMILAR_KLINES,
  WEB_PAGE,
} from '@/app_shell/functions/functionCodes'
import type { FunctionData, MenuNode } from '@/contract/account'
import type { AddTabOptions } from '@/contract/topics'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { addressFrom } from '../../addresses/fromShown'
import { currentTheme } from '../../addresses/pageAddress'
import { getUrl } from '../../addresses/template'
import { findFunction, functionByCommand } from '../../rights/authorities'
import type { Tab } from '../tab'
import type { Wish } from './wish'

/**
 * `functionCmd` tells a function from a menu entry, and from parameters of any other shape.
 */
const isFunction = (value: unknown): value is FunctionData =>
  typeof value === 'object' && value !== null && 'functionCmd' in value

const functionOf = ({ functionId }: MenuNode) =>
  findFunction(({ id }) => String(id) === String(functionId))

/** Nothing for an entry whose function the user does not have. */
export function wishOfFunction(entry: MenuNode | FunctionData): Wish | undefined {
  const fn = isFunction(entry) ? entry : functionOf(entry)
  if (!fn) return undefined
  const isHome = fn.functionCmd === HOME_PAGE
  const functionName = isHome ? '首页' : (entry as MenuNode).menuCnCaption || fn.functionName
  // The function is copied, because the title and the spinner of this wish must not change the
  // user's own record of it.
  return {
    code: fn.functionCmd,
    fn: { ...fn, functionName, ...(isHome && { showSpin: false }) },
    url: fn.url,
    firstParams: (entry as MenuNode).params,
    menuId: entry.id,
  }
}

function wishOfPage({ url = '', title }: AddTabOptions, shown: Tab | undefined): Wish {
  const address = addressFrom(shown?.url, url)
  // A blob address names its content only letter for letter, so it gets no theme parameter.
  const isBlob = address.startsWith('blob:')
  return {
    code: '',
    name: title,
    url: isBlob ? address : getUrl(address, { themeType: currentTheme() }),
  }
}

/** A view opens without any function, just as its user left it; a web page needs to be told which. */
const pageFunction = (code: string) =>
  code in functionComponentMap || code === WEB_PAGE ? undefined : functionByCommand(code)

function paramsOf({ code, params }: AddTabOptions) {
  // The securities come from the quotes store, whatever parameters the request carries.
  if (code === MULTIPLE_SECURITIES)
    return { multipleSharesData: useQuotesStore().multipleSharesData }
  // Without parameters the function itself takes their place; `wishOfRequest` then recognises it
  // and uses it as `fn`, though a view is otherwise opened without one.
  return code === SIMILAR_KLINES ? (params ?? functionByCommand(code)) : params
}

export function wishOfRequest(request: AddTabOptions, shown: Tab | undefined): Wish {
  if (request.isThird) return wishOfPage(request, shown)
  const { code = '', name, id } = request
  const params = paramsOf(request)
  const fn = isFunction(params) ? params : pageFunction(code)
  return { code, fn, anyTab: true, name, params, menuId: id ?? code }
}
