import { gilCodeMap } from '../codes/gilCodes'

/** How the fundamentals data names the market of a market code: "XSHG.ESA.M" → "SH". */
export function getGilCode(marketCode: string): string {
  const [market = '', type] = marketCode.split('.')
  return type === 'EU' ? 'OF' : (gilCodeMap[market]?.marketCode ?? marketCode)
}
