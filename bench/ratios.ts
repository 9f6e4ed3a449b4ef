export const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!

/** A row of the table of speed. */
export interface Ratio {
  what: string
  ratio: number
  limit: number
  remark: string
}

/** Prints a ratio, and hands it to `all.ts` if that has started this program. */
export function report(what: string, ratio: number, limit: number, remark = '') {
  console.log(`${what}: ${ratio.toFixed(2)} (to reach: ${limit}) ${remark}`)
  process.send?.({ what, ratio, limit, remark } satisfies Ratio)
}
