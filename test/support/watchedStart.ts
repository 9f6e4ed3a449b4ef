import { watchHeldCodes } from './heldCodes'
import { startTerminal, type TerminalOptions } from './terminal'

export type Watched = Awaited<ReturnType<typeof startWatched>>

/** Signs in with an eye on the codes that the page subscribes. The page's errors are added to `failures`. */
export async function startWatched(options: TerminalOptions, failures: string[]) {
  const terminal = await startTerminal(options)
  const first = await terminal.page('index')
  // The engine forgets all loads after the 250th.
  await first.evaluate(() => performance.setResourceTimingBufferSize(10_000))
  const subscriptions = await watchHeldCodes(first)
  const page = await terminal.signIn()
  page.on('pageerror', (error) => failures.push(String(error)))
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
  return { terminal, page, subscriptions }
}
