/*
 * Sends a search text to the news server, by its known address or one from the server list, and
 * reads the reply's text rows into securities. Each row is brought into the shape of a SecurityRow
 * so that toSecurityInfo settles code and market. A shared controller lets a new search cancel the
 * one before.
 */
import type { SecurityInfo, WizardMarketFilter } from '@/contract/services/market'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { hqDataPost } from '../http/client'
import { getNewsAddress } from '../http/route'
import { getServerAddress } from '../servers'
import { toSecurityInfo } from './records'

const SERVICE = '/webservice/keyghost/service'
const MOST_ROWS = 200

/** Rows are separated by ";" and their fields by ",": the first one says nothing. */
export function readSearchRow(row: string): SecurityInfo {
  const [
    ,
    name = '',
    code = '',
    gilcode = '',
    innercode = '',
    one,
    two,
    exchangecode,
    hscode = '',
    market = '',
    category,
  ] = row.split(',')
  const isKnown = !!hscode && market !== 'null'
  // An `hscode` whose market field is empty gets its market from marketOfKey. The text "null" is
  // passed on, and toSecurityInfo then falls back to `gilcode`.
  const hsexchangecode = isKnown ? market || marketOfKey(hscode) : market
  const security = toSecurityInfo({
    innercode,
    secucode: isKnown ? hscode.replace(`.${hsexchangecode}`, '') : code,
    secuabbr: name,
    gilcode,
    hscode,
    hsexchangecode,
    exchangecode,
    secucategoryone: Number(one),
    secucategorytwo: Number(two),
  })
  return { ...security, categroyName: category }
}

let latest: AbortController | undefined

/** Finds securities by code, name or initials. A new search ends the one before, unless that was entered. */
export async function searchSecurities(
  key: string,
  [filter]: WizardMarketFilter[] = [],
  isEntered = false,
): Promise<SecurityInfo[]> {
  const address = getNewsAddress() || (await getServerAddress()).newsAddress
  if (!address) throw new Error('The server list names no search service')
  // Cancelled only once the address is there, so a search that finds no address leaves the one
  // before running.
  latest?.abort()
  const own = new AbortController()
  latest = isEntered ? undefined : own
  const { data } = await hqDataPost<{ data: string }>(
    address + (filter ? `${SERVICE}/customize` : SERVICE),
    {
      __abortController__: own,
      type: 9999,
      key: key.toUpperCase(),
      size: MOST_ROWS,
      zip: false,
      WriteType: 'json2',
      ...(filter && {
        secuMarket: filter.secuMarket,
        nSecuCategoryOne: filter.nSecuCategoryOne,
      }),
    },
    { fullUrl: true, paramsInBody: true },
  )
  // An empty reply or a closing ";" leaves an empty piece, which is no row.
  return data.split(';').filter(Boolean).map(readSearchRow)
}
