import { zuf } from '@/app_shell/zuf'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { recordsIn } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import type { MarketTypeSummary } from '@/contract/services/fin'
import type { Choice } from '@/dictionaries/choices'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import { membersOfBlock, membersOfMarket } from '@/market_data/requests/members'

export const MARKET = 'GLMM'

/** `label` is what the row's first cell says. */
export type RateRow = StockCodeKey & { label: string }

/** One of the two tables: what its dropdown offers, and the rates of a choice. */
export interface RateList {
  title: string
  storageKey: string
  /** The choice at first; without it, the first one. */
  usual?: string
  label: Pick<LiveColumn<RateRow>, 'name' | 'width'>
  choices: () => Promise<Choice[]>
  rowsOf: (choice: Choice, handle: AbortController) => Promise<RateRow[]>
}

/** The terminal keeps no tables of this market. */
export async function marketTypes() {
  const { data } = await zuf.api.fin.market.getSummary({ en_finance_mic: MARKET })
  const [summary] = answeredRecords(data.finance_mic_grp as { type_grp: MarketTypeSummary[] }[])
  // One damaged type must not cost the screen all others.
  return recordsIn(summary?.type_grp).filter(({ hq_type_code }) => hq_type_code)
}

export const centralBanks: RateList = {
  title: '央行基准利率',
  storageKey: 'morningStarLeft',
  usual: 'BIR.ASIA',
  label: { name: '名称', width: 180 },
  choices: async () =>
    (await marketTypes())
      .filter(({ hq_type_code }) => hq_type_code.split('.')[0] === 'BIR')
      .map(({ hq_type_code, hq_type_name }) => ({
        name: String(hq_type_name).split('央行基准利率')[0]!,
        value: hq_type_code,
      })),
  async rowsOf({ value }, handle) {
    const rates = await membersOfMarket(`${MARKET}.${value}`, { __abortController__: handle })
    return rates.map(toListedSecurity).map((rate) => ({ ...rate, label: rate.prod_name ?? '' }))
  },
}

export const interbank: RateList = {
  title: '银行间拆借利率',
  storageKey: 'morningStarRight',
  label: { name: '期限' },
  choices: async () =>
    (await membersOfMarket('XBGLMM')).map(({ prod_name, prod_code_all }) => ({
      name: String(prod_name),
      value: String(prod_code_all),
    })),
  async rowsOf({ value }, handle) {
    const rates = await membersOfBlock(value, { __abortController__: handle })
    // A member's code is that of its family, and then its tenor.
    const tenorOf = (code: string) => code.split('.')[0]!.replace(value.split('.')[0]!, '')
    return rates.map(toListedSecurity).map((rate) => ({ ...rate, label: tenorOf(rate.prod_code) }))
  },
}

export const columnsOf = ({ label }: RateList, decimals?: number): LiveColumn<RateRow>[] => [
  { id: 'label', align: 'left', ...label },
  { id: 'last_px', name: '利率', decimals, base: 'preclose_px' },
  { id: 'px_change', name: '涨跌', decimals, base: 0 },
  { id: 'market_date', name: '日期' },
]
