/*
 * Describes boards of quotes as plain data: tabs that pair a name with a lookup for their list,
 * and the parameters and options of the board. The lookups are functions, so a list is only
 * determined when one is called.
 */
import { DEFAULT_KEY } from '@/app_shell/store/optionals'
import { ListKind } from '@/components/quotes/board/params'
import type { BoardDescription, Lookup } from '@/components/screens/boards/description'
import { block, constituents, markets, watchList } from '@/components/screens/boards/lookups'
import { rightMenuIds, sortFieldName, tabsOf } from '@/components/screens/boards/members'

/**
 * For blocks that are addressed directly by their code, as the first three American tabs are.
 */
export const blockByCode =
  (blockCode: string): Lookup =>
  () => ({ type: ListKind.Block, blockCode })

/** The tabs of `HuShenClassifiedQuote` that stand before its families of sectors. */
export const huShenClasses: BoardDescription = {
  tabs: [
    ...tabsOf({
      全部A股: block('quanBuAGu'),
      全部B股: block('quanBuBGu'),
      北交所: constituents('beiJiaoSuo'),
      创业板: block('chuangYeBan'),
      科创板: block('keChuangBan'),
      陆股通: block('luGuTong'),
    }),
    { name: '自选股', list: watchList(DEFAULT_KEY), params: { sortFieldName: '' } },
  ],
  params: { category: 1021, sortFieldName },
  options: { rightMenuIds, canEditField: true },
}

/**
 * One type of security across three exchanges: ADS gives XNAS.ADS, XNYS.ADS and XASE.ADS.
 */
const americanType = (type: string) => markets(`XNAS.${type}`, `XNYS.${type}`, `XASE.${type}`)

/**
 * Three kinds of tabs: blocks by code, one type across the exchanges, and at the end each exchange
 * as a whole.
 */
export const UsaClassifiedQuote: BoardDescription = {
  tabs: tabsOf({
    全部美股: blockByCode('X10287.XI.VEPUUS'),
    中概股: blockByCode('X10942.XI.VEPUUS'),
    明星股: blockByCode('X12331.XI.VEPUUS'),
    存托股票: americanType('ADS'),
    基金: americanType('EUF'),
    权证: americanType('R'),
    纳斯达克: markets('XNAS'),
    纽交所: markets('XNYS'),
    美交所: markets('XASE'),
  }),
  params: { category: 1051, sortFieldName },
  options: { rightMenuIds, canEditField: true },
}
