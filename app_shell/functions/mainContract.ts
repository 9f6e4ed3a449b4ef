import { type F9Entry, f9FuturesPageCodes } from './f9Entries'

/** Asks the data service for a page's current main contract: its code and its name joined by "-". */
type ContractQuery = (pageCode: string) => Promise<string>

const pageCodes: Readonly<Record<string, string>> = {
  ...f9FuturesPageCodes.byPrefix,
  ...f9FuturesPageCodes.byFunctionCode,
}

/**
 * Puts the current main contract in the place of a futures profile's sample, once asked for each kind.
 * Without an answer, and for other profiles, the entry stays as it is.
 */
export function mainContractOf(query: ContractQuery) {
  const known = new Map<string, string>()
  return async (entry: F9Entry): Promise<F9Entry> => {
    const pageCode = pageCodes[entry.functionCode] ?? pageCodes[entry.prefix]
    if (!pageCode) return entry
    try {
      const contract = known.get(pageCode) ?? (await query(pageCode))
      known.set(pageCode, contract)
      const dash = contract.indexOf('-')
      return { ...entry, gilcode: contract.slice(0, dash), label: `${contract.slice(dash + 1)} ` }
    } catch {
      return entry
    }
  }
}
