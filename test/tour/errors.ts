import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { vi } from 'vitest'
import type { Terminal } from '../support/terminal'

/** Answers how to take what has gone wrong since the last time: in the page, and by the terminal's log. */
export function watchErrors({ home }: Terminal, page: Page) {
  const thrown: string[] = []
  page.on('pageerror', (error) => thrown.push(`page error: ${String(error)}`))

  const folder = join(home, 'data', 'logs')
  const lines = () =>
    readdirSync(folder)
      .filter((name) => name.includes('.log'))
      .flatMap((name) => readFileSync(join(folder, name), 'utf8').split('\n'))
  let known = 0

  return async () => {
    // All that was logged before it is on the disk once this line is.
    const mark = crypto.randomUUID()
    await page.evaluate((text) => zuf.api.logger.warn(text), mark)
    await vi.waitUntil(() => lines().some((line) => line.includes(mark)))
    const logged = lines().filter((line) => line.includes(' [error] '))
    const fresh = logged.slice(known)
    known = logged.length
    return [...thrown.splice(0), ...fresh]
  }
}
