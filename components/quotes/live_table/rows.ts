import { log } from '@/app_shell/utils/commonUtils'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { IsFund } from '@/dictionaries/market/recordTests'
import { toListedSecurity, type ListedSecurity } from '../shared/listedSecurity'

/** The members of a block or market as rows: securities that keep the other fields of their records. */
export const toRows = (members: readonly SnapshotRecord[]): ListedSecurity[] =>
  members.map((member) => ({ ...member, ...toListedSecurity(member) }))

/** A screen that makes its codes itself knows neither their types nor their names, and charts need both. */
async function complete<Security extends StockCodeKey>(security: Security, known?: SnapshotRecord) {
  const en_prod_code = keyOf(security)
  const ask = () => zuf.api.fin.quote.getReal({ en_prod_code, fields: 'prod_name,hq_type_code' })
  const [quote] = known ? [known] : Object.values(await ask())
  if (!quote) throw new Error('The server does not know it')
  const { hq_type_code, prod_name } = toListedSecurity({ ...quote, prod_code_all: en_prod_code })
  return { ...security, hq_type_code, prod_name: security.prod_name ?? prod_name }
}

/** Makes what hands a security over once its type is known. A later one overtakes those that still wait. */
export function securityTeller(quoteOf: (key: string) => SnapshotRecord | undefined) {
  let turn = 0
  return <Security extends StockCodeKey>(
    security: Security | undefined,
    tell: (security: Security | undefined) => void,
  ) => {
    const own = ++turn
    // Open-end funds have no type.
    if (!security || security.hq_type_code || IsFund(security)) return tell(security)
    const key = keyOf(security)
    complete(security, quoteOf(key)).then(
      (whole) => own === turn && tell(whole),
      (error: unknown) => log(`The type of ${key} is not known: ${failureText(error)}`, 'warn'),
    )
  }
}
