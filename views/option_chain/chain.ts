import { zuf } from '@/app_shell/zuf'
import { recordsIn } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import { handleFloatingNumber } from '@/dictionaries/format/numbers'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { answeredRecords } from '@/market_data/requests/answeredRecords'

interface Strike {
  exercise_price: number
  call_option_prod_code: string | number
  put_option_prod_code: string | number
}

/** The options of one last day and one kind. */
export interface ExpiryGroup {
  /** YYYYMMDD */
  exercise_date: number
  /** Not 0 after a dividend that has changed the terms. */
  optionIsExrights: number
  /** Market and type: "XZCE-O.O.SR". */
  option_hq_type_code: string
  option_detail_grp: Strike[]
}

export async function loadChain(en_prod_code: string): Promise<ExpiryGroup[]> {
  const { data } = await zuf.api.fin.quote.getUnderlyingCodeCP({ en_prod_code })
  const answer = data as { options_quote?: { option_grp?: ExpiryGroup[] }[] } | undefined
  const [chain] = answeredRecords(answer?.options_quote)
  return recordsIn(chain?.option_grp)
}

export const labelOf = ({ exercise_date, optionIsExrights }: ExpiryGroup) =>
  formatNumberTime(exercise_date, 'yyyy-MM-dd') + (optionIsExrights === 0 ? '' : '(A)')

const kinds = Object.entries({ 'XZCE-O.O': ' 常规期权', 'XZCE-O.MS': ' 系列期权' })

/** Two groups of one day are named apart, and chosen together. */
export function choiceOf(group: ExpiryGroup) {
  const [, kind = ''] = kinds.find(([type]) => group.option_hq_type_code.startsWith(type)) ?? []
  return { value: labelOf(group), name: labelOf(group) + kind }
}

const optionOf = ({ option_hq_type_code }: ExpiryGroup, code: string | number): StockCodeKey => ({
  prod_code: String(code),
  prod_name: String(code),
  ...splitMarketCode(option_hq_type_code),
})

/** A row for every strike, group after group. */
export const rowsOf = (groups: readonly ExpiryGroup[]) =>
  groups.flatMap((group) =>
    recordsIn(group.option_detail_grp).map((strike) => ({
      // Sums leave their noise in it.
      strike: handleFloatingNumber(Number(strike.exercise_price)),
      call: optionOf(group, strike.call_option_prod_code),
      put: optionOf(group, strike.put_option_prod_code),
    })),
  )
