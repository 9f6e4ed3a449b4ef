/** Every text that takes one entry of each list in order; the first list varies slowest. */
export const doExchange = (lists: readonly string[][]): string[] | undefined =>
  lists.length === 0
    ? undefined
    : lists.reduce((starts, ends) => starts.flatMap((start) => ends.map((end) => start + end)))
