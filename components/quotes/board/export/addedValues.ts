/*
 * Fetches once, for the export of a board, the values that live subscriptions would otherwise
 * bring. Columns are grouped by their funcid, each group is handed to its request function, and
 * all requests run side by side. The answers are then looked up per security key, and the caller
 * merges them into its rows.
 */
import { zuf } from '@/app_shell/zuf'
import type { BoardSubscription } from '@/dictionaries/fields/boardColumns'
import { keyOf } from '@/dictionaries/identity/securities'
import type { BoardColumn } from '../params'

/** Values by the key texts of their securities. */
type Values = Readonly<Partial<Record<string, object>>>

const idsOf = (columns: readonly BoardColumn[]) => columns.map(({ id }) => id).join()

/** The requests that answer once what the subscriptions of these names keep live. */
const requests: Record<
  BoardSubscription,
  (keys: string[], columns: readonly BoardColumn[]) => Promise<Values | undefined>[]
> = {
  // The kind of premium is a parameter of the request, so each column needs one of its own.
  subscribe_premium_rate: (keys, columns) =>
    columns.map(async ({ params }) => {
      const rates = await zuf.api.fin.quote.getPremiumRate({
        en_prod_code: keys.join(),
        qsp_premium_query_type: params?.premium_rate_type ?? 1,
      })
      return Object.fromEntries(rates.map((rate) => [keyOf(rate), rate]))
    }),

  subscribe_cross_market: (keys) => [
    zuf.api.fin.quote
      .sortCrossMarket({
        en_prod_code: keys.join(),
        sort_field_name: 'prod_code',
        fields: 'prod_code,hq_type_code,prod_name,cross_nettradevalue',
      })
      .then((records) => Object.fromEntries(records.map((each) => [each.prod_code_all, each]))),
  ],

  subscribe_prepost: (keys, columns) => [
    zuf.api.fin.quote.getPrepostReal({
      en_prod_code: keys.join(),
      fields: `prod_code,hq_type_code,${idsOf(columns)}`,
    }),
  ],

  subscribe_basic_panel: (keys) => [zuf.api.fin.news.basicPanelSub(keys)],
}

/**
 * Asks for the columns that quotes know nothing of. Answers what a security has of them, and whether every request was
 * answered.
 */
export async function addedValues(keys: string[], columns: readonly BoardColumn[]) {
  // The catch below may clear this until the last request has settled, so it is read after the
  // await.
  let isWhole = true
  const asked = Object.entries(requests).flatMap(([funcid, ask]) => {
    const own = columns.filter((column) => column.funcid === funcid)
    return (own.length ? ask(keys, own) : []).map(async (request) => ({
      own,
      values: await request.catch(() => void (isWhole = false)),
    }))
  })
  // Nothing rejects here: a failed request counts as one without values, and the others still
  // deliver theirs.
  const answers = await Promise.all(asked)

  // Null and empty values are dropped, but 0 stays. Names that no asking column has are dropped
  // too, or a prod_name sent along would overwrite that of the row.
  const entriesOf = (key: string) =>
    answers.flatMap(({ own, values }) =>
      Object.entries(values?.[key] ?? {}).filter(
        ([name, value]) => (value ?? '') !== '' && own.some(({ id }) => id === name),
      ),
    )
  return { isWhole, of: (key: string) => Object.fromEntries(entriesOf(key)) }
}
