import { BUILT_IN_HOME, HOME_PAGE } from '@/app_shell/functions/functionCodes'
import { uuid } from '@/contract/uuid'
import type { Authorities, FunctionData } from '@/contract/account'
import { preloadView } from '@/views/registry'
import { openFunction } from '../../tabs'

/** Stands in for users whose functions hold no home page. */
const builtInHome: FunctionData = {
  id: uuid(),
  defaultRight: 1,
  functionCmd: BUILT_IN_HOME,
  functionCode: 'HQMK10000',
  functionDesc: '首页',
  functionHotKey: '',
  functionName: '首页',
  functionParam: '',
}

let resolve: (home: FunctionData) => void

/** The function that became the home tab. */
export const homeFunctionDeferred = new Promise<FunctionData>((settle) => (resolve = settle))

/** Tells the editions apart that have a home page of their own. */
export const isHomeFunctionCode = async (code: string) =>
  (await homeFunctionDeferred).functionCode === code

/** Opens the first tab: of several home pages the one with the highest right. */
export function openHomeTab({ functionDatas }: Authorities) {
  const [home = builtInHome] = functionDatas
    .filter(({ functionCmd }) => functionCmd === HOME_PAGE)
    .sort((a, b) => (b.defaultRight ?? 0) - (a.defaultRight ?? 0))
  openFunction(home)
  // The tabs appear once the market data are there: the first one's code comes meanwhile.
  preloadView(home.functionCmd)
  resolve(home)
}
