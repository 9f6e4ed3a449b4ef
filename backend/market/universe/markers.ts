import { fraction } from '../random'
import type { Security } from '../security'
import { companyOf } from '../shares'
import { dayOfDate } from '../time/calendar'
import type { Draft } from './draft'

/** What a share's marker says, most of it in letters beside its name. */
export const ShareFlag = {
  Margin: 4,
  StockConnect: 16,
  InHongKong: 256,
  AsDollarShare: 512,
  /** A company that earned nothing yet when the growth layer began, and one that came later. */
  FirstGrowthLayer: 262144,
  GrowthLayer: 524288,
} as const

/** Margin trading, and Stock Connect, which Beijing is no part of. */
export function shareMarker({ market, type }: Draft, own: number) {
  if (type === 'ESB') return 0
  const isConnected = market !== 'NEEQ' && fraction(own, 52) < 0.45
  return (
    (fraction(own, 51) < 0.7 ? ShareFlag.Margin : 0) + (isConnected ? ShareFlag.StockConnect : 0)
  )
}

/** The day from which on a company that earns nothing yet joins the growth layer when it is listed. */
const growthLayerBegan = dayOfDate(20250713)

/** Nobody lends money on a company in trouble, and one that loses money bears the badge of its layer. */
export function markLosses(securities: Security[]) {
  for (const security of securities) {
    if (security.name.startsWith('*ST')) security.marker = 0
    else if (security.type === 'KSH' && companyOf(security).earningsPerShare < 0)
      security.marker +=
        security.listed < growthLayerBegan ? ShareFlag.FirstGrowthLayer : ShareFlag.GrowthLayer
  }
}

/** A share that is also listed in Hong Kong, or as a B share, bears a flag for it. */
export function markTwins(securities: Security[], byKey: Map<string, Security>) {
  for (const { market, type, underlying } of securities) {
    const flag =
      market === 'XHKG-M' ? ShareFlag.InHongKong : type === 'ESB' ? ShareFlag.AsDollarShare : 0
    const share = flag && underlying ? byKey.get(underlying) : undefined
    if (share) share.marker += flag
  }
}
