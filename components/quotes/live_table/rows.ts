import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { toListedSecurity, type ListedSecurity } from '../shared/listedSecurity'

/** The members of a block or market as rows: securities that keep the other fields of their records. */
export const toRows = (members: readonly SnapshotRecord[]): ListedSecurity[] =>
  members.map((member) => ({ ...member, ...toListedSecurity(member) }))

/** A screen that makes its codes itself knows neither their types nor their names, and charts need both. */
function completed<Security extends StockCodeKey>(security: Security, quote: SnapshotRecord) {
  const { hq_type_code, prod_name } = toListedSecurity({ ...quote, prod_code_all: keyOf(security) })
  return { ...security, hq_type_code, prod_name: security.prod_name ?? prod_name }
}

async function lookUp(en_prod_code: string) {
  const quotes = await zuf.api.fin.quote.getReal({ en_prod_code, fields: 'prod_name,hq_type_code' })
  const [quote] = Object.values(quotes)
  if (!quote) throw new Error('The server does not know it')
  return quote
}

/**
 * Makes what hands a security over once its type is known, from the server's answer or from its first quote. A later
 * one overtakes the one that still waits, and the one before is taken back meanwhile.
 */
export function securityTeller(quoteOf: (key: string) => SnapshotRecord | undefined) {
  let waiting: { key: string; finish: (quote: SnapshotRecord) => void } | undefined
  let isOneTold = false

  function tell<Security extends StockCodeKey>(
    security: Security | undefined,
    listener: (security: Security | undefined) => void,
  ) {
    function hand(whole?: Security) {
      waiting = undefined
      isOneTold = !!whole
      listener(whole)
    }
    // Open-end funds have no type.
    if (!security || security.hq_type_code || IsFund(security)) return hand(security)
    const key = keyOf(security)
    const finish = (quote: SnapshotRecord) => hand(completed(security, quote))
    const known = quoteOf(key)
    if (known) return finish(known)

    if (isOneTold) hand()
    const own = (waiting = { key, finish })
    lookUp(key).then(
      (quote) => own === waiting && finish(quote),
      (error: unknown) => logFailure(`The type of ${key} is not known`, error, 'warn'),
    )
  }

  /** To be called when quotes have come. */
  function catchUp() {
    const quote = waiting && quoteOf(waiting.key)
    if (quote) waiting!.finish(quote)
  }

  return Object.assign(tell, { catchUp })
}
