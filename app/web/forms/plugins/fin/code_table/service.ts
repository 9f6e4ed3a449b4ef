import { unavailable } from '../../../../unavailable'

/** The database needs a file. */
export const { getCodeTable, initMarket, lookUp } = unavailable(
  'codeTableQueries',
  'getCodeTable',
  'initMarket',
  'lookUp',
)
