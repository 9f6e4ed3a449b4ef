/*
 * Describes boards whose tabs get their rows in three ways: members of blocks fetched in full,
 * markets named by code and left to the table, and products read from the page's market tables.
 * Small factories fix the category, sorting and options that go with each way. The money market
 * tabs are made once and kept by name, and `CurrencyClassifyQuote` picks from them, so boards that
 * share a tab share its lookup too.
 */
import { foreignIndex } from '@/dictionaries/codes/indices'
import { membersOfBlock, type MemberQuery } from '@/market_data/requests/members'
import { toListedSecurity } from '../../quotes/shared/listedSecurity'
import type { BoardDescription, BoardTab, Lookup } from './description'
import { listOf, markets, products } from './lookups'

/** The boards of bonds, of the money market and of exchange-rate indices. */

/** Block after block. Without one of them the list would be short unnoticed: they all come, or it has failed. */
const membersOfBlocks =
  (codes: string[], query: MemberQuery): Lookup =>
  async () => {
    // The range comes after the spread, so a query cannot narrow it. One request asks for up to
    // 10,000 members of a block.
    const whole = { ...query, start_pos: 0, data_count: 10_000 }
    // The results keep the order of `codes`, whichever block answers first.
    const blocks = await Promise.all(codes.map((code) => membersOfBlock(code, whole)))
    return listOf(
      blocks.flat().map((member) => {
        // An empty `data_name` is passed over as well as a missing one.
        const prod_name = (member.data_name as string | undefined) || member.prod_name
        return toListedSecurity({ ...member, prod_name })
      }),
    )
  }

/**
 * Turns each class into a block code: 'TSY' becomes 'TSY.Q.XBBD'. Choosing a row of such a tab
 * reports no security to the screen.
 */
const interbank = (name: string, classes: string[], category = 8011): BoardTab => ({
  name,
  list: membersOfBlocks(
    classes.map((each) => `${each}.Q.XBBD`),
    { fields: 'data_name', special_marker: 1 },
  ),
  params: { category, prodNameWidth: 150 },
  reportsNoSecurity: true,
})

const byChange = { sortFieldName: 'px_change_rate' }

/**
 * 公司债 is built by hand: its rows are reported as securities, and its order is part of the request.
 */
export const BondSortOfferQuote: BoardDescription = {
  tabs: [
    interbank('国债', ['TSY']),
    interbank('金融债', ['PFB', 'COM', 'COMT2', 'FB']),
    interbank('地方政府债', ['MUN']),
    interbank('短融', ['CP', 'SCP']),
    interbank('中期票据', ['MTN']),
    interbank('企业债', ['CORP']),
    interbank('资产支持', ['ABS'], 8012),
    {
      name: '公司债',
      list: membersOfBlocks(['X03937.XI.VEPUIF'], {
        sort_field_name: 'px_change_rate',
        sort_type: 1,
      }),
    },
    { name: '上海债券', list: markets('XSHG.D'), params: byChange },
    { name: '深圳债券', list: markets('XSHE.D'), params: byChange },
  ],
  params: { category: 5002 },
  options: { canRecover: true },
  highlight: 'atStart',
}

/**
 * The name is left out, because the key in `currencyTabs` supplies it.
 */
const rates = (category: number, ...marketCodes: string[]): Omit<BoardTab, 'name'> => ({
  list: markets(...marketCodes),
  params: { category, sortFieldName: 'rinking', sortType: 0 },
  options: { canSort: false },
})

/**
 * With a single market the list is never marked short: if that market has no table, it is asked
 * for all the same.
 */
const exchangeRepos = (marketCode: string): Omit<BoardTab, 'name'> => ({
  list: products(marketCode),
  params: { category: 5003 },
  options: { canRecover: true },
})

const currencyTabs = {
  Shibor: rates(8021, 'MMCFES.CBSA'),
  回购定盘: rates(8022, 'MMCFES.CBR', 'MMCFES.CBRD'),
  LPR: rates(8023, 'MMCFES.CLRQ'),
  银拆借: rates(8031, 'MMCFES.CCD'),
  银质押: rates(8031, 'MMCFES.CPR'),
  银买断: rates(8031, 'MMCFES.OR'),
  上回购: exchangeRepos('XSHG.D.REPO'),
  深回购: exchangeRepos('XSHE.D.REPO'),
}

/** A board of the money market with the tabs that its screen names. */
export const CurrencyClassifyQuote = (
  ...names: (keyof typeof currencyTabs)[]
): BoardDescription => ({
  tabs: names.map((name) => ({ name, ...currencyTabs[name] })),
  highlight: 'ifMarked',
})

/**
 * Entries that list their own securities add nothing here; just whole markets are kept.
 */
const indexMarkets = foreignIndex.flatMap(({ showAllCode, marketCodes = [] }) =>
  showAllCode ? marketCodes : [],
)

/**
 * If one of these markets has no table, the board lists the rest and looks again later.
 */
export const ForeignExchangeRateIndex: BoardDescription = {
  tabs: [{ name: '汇率指数', list: products(...indexMarkets) }],
  isTitled: true,
  params: { category: 7051, prodNameWidth: 200 },
  options: { canRecover: true, canSort: false },
}
