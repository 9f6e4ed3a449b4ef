import type { MatrixRow } from '@/components/quotes/live_table/matrix'
import type { SnapshotRecord } from '@/contract/security'

/** What follows the pair in the code of each column. The date is that of the longest term. */
const terms = ['', '3M', '6M', '6M']

/** One row for each pair among the listed rates, of which the server names the foremost last. */
export function exchangeRows(listed: readonly Partial<SnapshotRecord>[]): MatrixRow[] {
  return listed
    .filter(({ money_type }) => money_type)
    .filter(
      (rate, index, named) =>
        named.findIndex((one) => one.money_type === rate.money_type) === index,
    )
    .reverse()
    .map(({ money_type: pair, contract_unit: unit }) => ({
      title: `${Number(unit) > 1 ? unit : ''}${pair}`,
      securities: terms.map((term) => {
        return { prod_code: `SDDS${pair}${term}`, finance_mic: 'FXCFES', hq_type_code: '' }
      }),
    }))
}
