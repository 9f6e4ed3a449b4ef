import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { watchHeldCodes } from './heldCodes'
import { startTerminal, type Terminal } from './terminal'

/** The terminal of a file's tests, and its page, as last started. */
export let terminal: Terminal
export let page: Page
/** The codes that the page has subscribed. */
export let subscriptions: Awaited<ReturnType<typeof watchHeldCodes>>

let backend: Backend
const failures: string[] = []

async function start(home?: string) {
  terminal = await startTerminal({ home, backend })
  const first = await terminal.page('index')
  // The engine forgets all loads after the 250th.
  await first.evaluate(() => performance.setResourceTimingBufferSize(10_000))
  subscriptions = await watchHeldCodes(first)
  page = await terminal.signIn()
  page.on('pageerror', (error) => failures.push(String(error)))
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
}

/** Signs in for a file's tests, on a market of their own that outlives a restart. An error of the page fails them. */
export function startOnMarket(options: Parameters<typeof startBackend>[0]) {
  beforeAll(async () => {
    backend = await startBackend({ date: 20261223, seed: 7, securities: 600, ...options })
    await start()
  })
  afterAll(async () => {
    await terminal.stop()
    await backend.close()
    expect(failures).toEqual([])
  })
}

/** Ends the terminal, and starts it again with what it has kept. */
export async function restart() {
  await terminal.stop()
  await start(terminal.home)
}
