/*
 * Names the offshore yuan pairs, builds the security of each, and holds the dollar's swap blocks
 * with the key of the spot rate that belongs to each.
 */
import type { StockCodeKey } from '@/contract/security'
import { words } from '@/dictionaries/words'
import type { SwapBlock } from '../swaps/tenors'

/**
 * The spot spreads are listed in this order. Some pairs begin with CNH, and the direction matters
 * when they are matched onshore.
 */
export const offshorePairs = words(`
  USDCNH EURCNH GBPCNH AUDCNH NZDCNH CHFCNH CADCNH JPYCNH SGDCNH MYRCNH HKDCNH INRCNH CNHKRW CNHTWD
  CNHPHP THBCNH ZARCNH SEKCNH NOKCNH IDRCNH
`)

export const offshoreSecurity = (pair: string): StockCodeKey => ({
  prod_code: `${pair}.ZIVE`,
  finance_mic: 'RDNQ',
  hq_type_code: 'FSQ',
  display_prod_code: pair,
})

export const dollarSwaps = {
  offshore: { pair: 'USDCNH', code: 'USDCNH.SWAP.VEPUFX', spot: 'USDCNH.ZIVE.RDNQ' },
  inquiry: { pair: 'USDCNY', code: 'USDCNY.SWAP.T.NT.XBFX', spot: 'USDCNY.Q.FXCFES' },
  match: { pair: 'USDCNY', code: 'USDCNY.CSWAP.T.NT.XBFX', spot: 'USDCNYODM.Q.FXCFES' },
} satisfies Record<string, SwapBlock>
