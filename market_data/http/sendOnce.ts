import { zuf } from '@/app_shell/zuf'

/** Some servers need most of a minute for a change; no gateway before them waits for longer, in ms. */
const PATIENCE = 60_000

/**
 * Sends what changes something, by the main process: an engine sends again what was on its way when its connection broke,
 * and an old change would undo a newer one.
 */
export async function sendOnce<T>(address: string, { method, headers, body }: RequestInit) {
  const text = await zuf.api.net.fetch(address, {
    method,
    headers: headers as Record<string, string>,
    data: body,
    timeout: PATIENCE,
  })
  return JSON.parse(text) as T
}
