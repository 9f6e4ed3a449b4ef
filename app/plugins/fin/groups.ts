import { isFromMarket } from '@/dictionaries/market/tableMarkets'
import { words } from '@/dictionaries/words'

const single = (markets: string) => words(markets).map((market) => [market])

/** What is loaded together, in the order in which it is asked for: what most views show comes first. */
export const marketGroups: readonly (readonly string[])[] = [
  ...single(`
    XSHG XSHE XHKG-M RDNQ CCI MMCFES XBHS XHKG-I NEEQ XHKG-G CCFX XSGE XDCE XZCE XGFE SHGE XINE
    XDCC CSI CNI FXCFES AUCFES
  `),
  words('BONDCFES.FBR BONDCFES.BNPJI BONDCFES.BNPQI BONDCFES.FBCI BONDCFES.FBLR BONDCFES.BCBI'),
  ['HK2ML', 'ML2HK'],
  ...single(`
    XSGE-O XINE-O CCFX-O XSHO XLME XCEC XNYM ICEU ICEE CMES XCBT VEPUHS VEPUHK DRAQ-I XNAS XASE
    XNYS XBCFOPV XBSWOPV XBFXOPV XBCMOPV XBMM XSZO TQRM-DIS TQRM-IPS TQRM-SPD
    GL-AMER GL-SAPI GL-LEUM GL-GSPTSE GL-USDIND GL-TWII GL-N225 GL-KS11 GL-NZLD GL-AUST GL-IBEX
    GL-RUSA GL-LDUN GL-GDAXI GL-AEX GL-ATX GL-BFX GL-FCHI GL-OMXSPI GL-MIB GL-SSMI RDNQUSD QPLRVT
  `),
]

/** The loaded groups cut down to the asked markets; the bond market stands for all its parts. */
export function groupsOf(markets: readonly string[]): string[][] {
  const isAsked = (market: string) =>
    markets.some((asked) => asked === market || isFromMarket(market, asked))
  return marketGroups.map((group) => group.filter(isAsked)).filter((group) => group.length > 0)
}
