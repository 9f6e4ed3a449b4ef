import { pause } from '@/app_shell/utils/timing'
import { isRefusal } from '@/market_data/requests/refused'

/** Waits before each further attempt; the last one repeats. */
const waits = [1_000, 2_000, 5_000, 15_000, 60_000]

/**
 * Loads until it succeeds. Answers nothing once nobody waits for it any more, or after a refusal: that is told to
 * `onFailure` like any other failure, but not tried again.
 */
export async function keepTrying<T>(
  load: () => Promise<T>,
  signal: AbortSignal,
  onFailure: (error: unknown) => void,
): Promise<T | undefined> {
  for (let attempt = 0; !signal.aborted; attempt++) {
    try {
      const loaded = await load()
      return signal.aborted ? undefined : loaded
    } catch (error) {
      if (signal.aborted) return undefined
      onFailure(error)
      if (isRefusal(error)) return undefined
      await pause(waits[attempt] ?? waits.at(-1)!)
    }
  }
  return undefined
}
