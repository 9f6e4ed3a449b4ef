/** Lets at most so many calls run at once; the others follow in the order in which they came. */
export function inLanes<Arguments extends unknown[], Answer>(
  lanes: number,
  run: (...values: Arguments) => Promise<Answer>,
) {
  let free = lanes
  const waiting: (() => void)[] = []
  return async (...values: Arguments) => {
    if (free) free--
    else await new Promise<void>((enter) => waiting.push(enter))
    try {
      return await run(...values)
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}
