/** The interbank bonds are loaded as six parts of one market. */
export const isFromMarket = (part: string, market: string) => part.startsWith(`${market}.`)

/** The market that the wire knows of a market code: "BONDCFES" of "BONDCFES.FBR". */
export const rootOf = (marketCode: string) => marketCode.split('.', 1)[0]!

/** Shanghai's options are quoted as "XSHO", but the servers keep their tables under another name. */
export const tableNameOf = (market: string) => (market === 'XSHO' ? 'XSHO-O' : market)
export const marketOfTable = (name: string) => (name === 'XSHO-O' ? 'XSHO' : name)
