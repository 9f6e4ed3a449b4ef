import type { SnapshotRecord } from '@/contract/security'

const dealt = /\.T\.(BONDCFES|MMCFES|FXCFES)$/

/**
 * Interbank securities are known by their deals (".T"); what banks offer for them comes under a twin's key. These are
 * the same keys, each followed by that of its twin.
 */
export const withTwins = (keys: readonly string[]) =>
  keys.flatMap((key) => (dealt.test(key) ? [key, key.replace('.T.', '.Q.')] : key))

/** Types whose records are the offers for another security. */
export const offerTypes = new Set(['FXCFES.FSQX', 'BONDCFES.FBCR'])

type Prices = Partial<SnapshotRecord> | null

/** The best prices that a twin's record has for its security, under that security's key. */
export function offersOf(key: string, quote: SnapshotRecord): SnapshotRecord | undefined {
  const { prod_code, hq_type_code, business_data_grp = [] } = quote
  if (!offerTypes.has(hq_type_code)) return undefined
  const [, , bid, offer] = business_data_grp as Prices[]
  return {
    prod_code,
    hq_type_code,
    prod_code_all: key.replace('.Q.', '.T.'),
    buy_price: bid?.last_px,
    sell_price: offer?.last_px,
  }
}
