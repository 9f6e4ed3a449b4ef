/** A security's flags: 64 bits, more than a number or a bit operator holds. */
export type FlagWord = number | bigint | string | null | undefined

export const SecurityFlag = {
  MainContract: 1n << 32n,
  NightTrading: 1n << 33n,
  ConvertibleBond: 1n << 46n,
} as const

function bitsOf(word: FlagWord): bigint {
  const isWhole =
    typeof word === 'string' ? /^\d+$/.test(word) : Number.isInteger(Number(word ?? NaN))
  return isWhole ? BigInt(word!) : 0n
}

/** Whether any bit of the flag is set; a word that is no whole number has none. */
export const hasFlag = (word: FlagWord, flag: bigint) => (bitsOf(word) & flag) !== 0n

export const isConvertibleBonds = (word: FlagWord) => hasFlag(word, SecurityFlag.ConvertibleBond)

/** The letters beside a name, in their order; some only in one market. */
const markers: readonly { letter: string; flag: bigint; marketCode?: string }[] = [
  { letter: 'R', flag: 4n | 8n },
  { letter: 'T', flag: 16n | 32n | 1048576n | 4194304n | 16777216n },
  { letter: 'G1', flag: 262144n, marketCode: 'XSHG.KSH' },
  { letter: 'G', flag: 524288n, marketCode: 'XSHG.KSH' },
]

export function handleSpecialMarker(word: FlagWord, marketCode = ''): string[] {
  const bits = bitsOf(word)
  return markers
    .filter((marker) => (bits & marker.flag) !== 0n)
    .filter((marker) => !marker.marketCode || marker.marketCode === marketCode)
    .map(({ letter }) => letter)
}
