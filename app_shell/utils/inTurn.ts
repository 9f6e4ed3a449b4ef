/** Each call runs when the one before it has ended, however it ended. */
export function inTurn<Arguments extends unknown[], Answer>(
  run: (...values: Arguments) => Promise<Answer>,
) {
  let last: Promise<unknown> = Promise.resolve()
  return (...values: Arguments) => {
    const start = () => run(...values)
    const answer = last.then(start, start)
    last = answer
    return answer
  }
}
