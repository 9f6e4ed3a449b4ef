/**
 * Halves go up, also below zero: -2.5 without decimals gives -2.
 */
export const round = (value: number, decimals = 4) => {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale
}
