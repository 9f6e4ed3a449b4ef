import type { Authorities, MenuNode } from '@/contract/account'
import { uuid } from '@/app_shell/utils/objects'
import { openFunction } from '../tabs'

const id = uuid()

/** Stands in for users whose functions hold no home page. */
const builtInHome: MenuNode = {
  id,
  functionId: id,
  menuCnCaption: '首页',
  menuCode: 'HQMK10000',
  menuImage: 'HQMK10000',
  function: {
    id,
    defaultRight: 1,
    functionCmd: '10000',
    functionCode: 'HQMK10000',
    functionDesc: '首页',
    functionHotKey: '',
    functionName: '首页',
    functionParam: '',
  },
}

const HOME_PAGE = '2010'

/** Opens the first tab: of several home pages the one with the highest right. */
export function openHomeTab({ functionDatas }: Authorities) {
  const [home = builtInHome] = functionDatas
    .filter(({ functionCmd }) => functionCmd === HOME_PAGE)
    .sort((a, b) => (b.defaultRight ?? 0) - (a.defaultRight ?? 0))
  openFunction(home)
}
