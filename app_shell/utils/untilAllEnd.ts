/** Waits for all of them, however one ends; then it fails as the first that has failed. */
export async function untilAllEnd<T>(promises: readonly Promise<T>[]): Promise<T[]> {
  await Promise.allSettled(promises)
  return Promise.all(promises)
}
