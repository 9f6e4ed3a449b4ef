import { arraytoTwoDimension } from '@/app_shell/utils/objects'
import { zuf } from '@/app_shell/zuf'
import { type ListedSecurity, toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { SnapshotRecord } from '@/contract/security'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { findProduct } from '@/market_data/caches/marketTables'
import { membersOfMarket } from '@/market_data/requests/members'
import type { Comparison } from './comparisons'

const TYPES_A_REQUEST = 100

type Twin = Record<'prod_code' | 'finance_mic', string>

/** Twins by the key of their A share. */
async function twinsOf(shares: readonly ListedSecurity[], filter: string) {
  const en_prod_code = shares.map((share) => keyOf(share)).join()
  const twins = new Map<unknown, Twin>()
  for (const record of await zuf.api.fin.quote.getCodes({ en_prod_code, filter })) {
    const [, key, finance_mic] = (record.underlying_type ?? []) as string[]
    if (key && finance_mic)
      twins.set(record.prod_code_all, { prod_code: key.split('.')[0]!, finance_mic })
  }
  return twins
}

const typeInTables = ({ prod_code, finance_mic }: Twin) =>
  findProduct(prod_code, finance_mic)?.hq_type_code

/** Finds the types of twins. The servers are asked only for what the page's tables do not hold. */
async function typesOf(twins: Iterable<Twin>) {
  const keys = [...twins].filter((twin) => !typeInTables(twin)).map((twin) => keyOf(twin))
  const answers = arraytoTwoDimension(keys, TYPES_A_REQUEST).map((piece) =>
    zuf.api.fin.quote.getReal({ en_prod_code: piece.join(), fields: 'hq_type_code' }),
  )
  const quotes: Partial<Record<string, SnapshotRecord>> = Object.assign(
    {},
    ...(await Promise.all(answers)),
  )
  // A type that is missing comes with the twin's first quote.
  return (twin: Twin) =>
    typeInTables(twin) ?? splitMarketCode(quotes[keyOf(twin)]?.hq_type_code ?? '').hq_type_code
}

/** The A shares that are listed twice, each with its twin. One whose twin the servers do not name keeps its row. */
export async function loadPairs(
  { special_marker, filter, comparePrefix }: Comparison,
  __abortController__?: AbortController,
): Promise<ListedSecurity[]> {
  const records = await membersOfMarket(['XSHG', 'XSHE'], {
    sort_field_name: 'prod_code',
    sort_type: 1,
    special_marker,
    data_count: 10_001,
    __abortController__,
  })
  if (!records.length) return []
  const shares = records.map(toListedSecurity)
  const twins = await twinsOf(shares, filter)
  const typeOf = await typesOf(twins.values())

  return shares.map((share) => {
    const twin = twins.get(keyOf(share))
    return {
      ...share,
      [`${comparePrefix}prod_code`]: twin?.prod_code ?? '',
      [`${comparePrefix}finance_mic`]: twin?.finance_mic ?? '',
      [`${comparePrefix}hq_type_code`]: twin ? typeOf(twin) : '',
    }
  })
}
