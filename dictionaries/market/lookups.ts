import type { StockCodeKey } from '@/contract/security'
import { IsIndexCode } from './codeTests'
import { IsIndex } from './keyTests'
import type { MarketIdentity } from './recordTests'

type FindSecurity = (key: string) => MarketIdentity | undefined

/**
 * Whether a key text names an index. Without a type the security is looked up; what was found is kept,
 * because charts ask with every repaint.
 */
export function indexTest(findSecurity: FindSecurity) {
  const known = new Map<string, boolean>()
  return (key?: string, type?: string): boolean => {
    if (!key) return false
    if (type) return IsIndex(key, type)
    const answer = known.get(key)
    if (answer !== undefined) return answer
    const security = findSecurity(key)
    // The product lists may still be on their way: ask again next time.
    if (!security?.finance_mic) return false
    const isIndex = IsIndexCode(`${security.finance_mic}.${security.hq_type_code}`)
    known.set(key, isIndex)
    return isIndex
  }
}

/** Where the types of open-end funds come from: their codes by key text ("000009.OF"). */
export interface FundTypes {
  cached: (key: string) => unknown
  query: (key: string) => Promise<unknown>
  remember: (key: string, type: unknown) => void
}

const isCurrencyType = (type: unknown) => type === 1 || type === 2

/** Whether an open-end fund is a money-market fund. A failed query answers no and is asked again. */
export const currencyFundTest =
  ({ cached, query, remember }: FundTypes) =>
  async (security?: Partial<StockCodeKey>): Promise<boolean> => {
    if (security?.finance_mic !== 'OF') return false
    const key = `${security.prod_code}.OF`
    const known = cached(key)
    if (known) return isCurrencyType(known)
    try {
      const type = await query(key)
      if (type === undefined) return false
      remember(key, type)
      return isCurrencyType(type)
    } catch {
      return false
    }
  }
