import { list, type Params } from '../http/call'
import { typeCodeOf } from '../market/security'
import type { Universe } from '../market/universe'

export type Rights = ReturnType<typeof createRights>

export const refusal = { error_code: 2, code: 401, error_info: 'no right to this market' }

/** The markets ("XBMM"), lists ("XBMM.SIRS.C") and blocks that users may not see. */
export function createRights(universe: Universe) {
  const refused = new Set<string>()

  const refuses = (marketCode: string) =>
    refused.size > 0 &&
    [...refused].some((code) => marketCode === code || marketCode.startsWith(`${code}.`))

  /** The key of a security or of a block. */
  function refusesKey(key: string): boolean {
    const security = universe.find(key) ?? universe.ofBlock(key)?.[0]
    const market = key.slice(key.lastIndexOf('.') + 1)
    return refuses(key) || refuses(market) || (!!security && refuses(typeCodeOf(security)))
  }

  return {
    refused,
    refuses,
    /** One refused list refuses a request; among securities, the others are still answered. */
    refusesRequest(params: Params): boolean {
      if (!refused.size) return false
      const lists = [...list(params, 'en_hq_type_code'), ...list(params, 'finance_mic')]
      const keys = [...list(params, 'prod_code'), ...list(params, 'en_prod_code')]
      return lists.some(refuses) || (keys.length > 0 && keys.every(refusesKey))
    },
  }
}
