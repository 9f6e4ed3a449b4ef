/*
 * Offers the code-table calls but loads the service behind them only when one is made. Each listed
 * lookup becomes a function that passes its name and its arguments, as one list, to the service.
 */
import type { CodeTableLookups, CodeTableQueries } from '@/contract/services/codeTable'

/** Most builds keep no database: its code comes with the first call. */
const service = () => import('./service')

/**
 * A name missing here goes unnoticed by the compiler, because of the cast below, and calling it
 * would fail.
 */
const lookups: (keyof CodeTableLookups)[] = [
  'GetSecurityBySectorId',
  'GetChildSectorById',
  'GetSectorById',
  'GetAllChildSecurityById',
  'GetAllChildSectorById',
  'GetSectorByBlockcode',
  'GetSecurityByHsexchangecode',
  'GetSecurityById',
  'GetSecurityByHsCode',
  'GetSecurityByGilCode',
  'GetSecurityByLikeTradingCode',
  'GetSectorByName',
  'GetIndexConstituentStock',
]

const lookUp =
  (name: keyof CodeTableLookups) =>
  async (...values: unknown[]) =>
    (await service()).lookUp(name, values)

export const codeTableQueries = {
  initMarket: async (address, token) => (await service()).initMarket(address, token),
  getCodeTable: async (address, token) => (await service()).getCodeTable(address, token),
  ...Object.fromEntries(lookups.map((name) => [name, lookUp(name)])),
} as CodeTableQueries
