/** Random numbers from 0 to 1 that are the same every time. */
export function randomNumbers(seed = 1): () => number {
  let state = seed
  return () => {
    state = (state * 1103515245 + 12345) % 2147483648
    return state / 2147483648
  }
}
