const BONDS = 'BONDCFES'

export const isBondMarket = (market: string) => market.startsWith(BONDS)

/** The interbank bonds are loaded as six parts of one market. */
export const isFromMarket = (part: string, market: string) =>
  market === BONDS && part.startsWith(`${BONDS}.`)

/** The market that summaries are kept under. */
export const rootOf = (market: string) => (isBondMarket(market) ? BONDS : market.split('.', 1)[0]!)
