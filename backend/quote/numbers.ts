export const round = (value: number, decimals = 4) => {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale
}

export const percent = (value: number, base: number) => (base ? round((value / base) * 100) : 0)

/** The yield of a bond that costs so much. */
export const yieldOf = (cleanPrice: number) => round(Math.max(0.2, 2.1 + (102 - cleanPrice) * 0.18))
