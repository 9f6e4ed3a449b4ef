/** Loads something once, however often it is asked for. What has failed is tried again with the next question. */
export function untilLoaded(load: () => Promise<void>) {
  let loading: Promise<void> | undefined
  return () =>
    (loading ??= load().catch((error: unknown) => {
      loading = undefined
      throw error
    }))
}
