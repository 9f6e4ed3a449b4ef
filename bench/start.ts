// "npm start" to the first window painted, beside an empty browser: what lies between them is ours.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { launch, type Browser } from 'puppeteer-core'
import { findEngine } from '@/shell/engine/find'
import { startTerminal } from '@/test/support/terminal'
import { median, report } from './ratios'

const RUNS = Number(process.argv[2] ?? 5)

/** When the page with this address first had a frame with text, in milliseconds since 1970. */
async function paintTime(browser: Browser, address: RegExp) {
  const target = await browser.waitForTarget((shown) => address.test(shown.url()))
  const page = (await target.page())!
  const painted = await page.waitForFunction(
    () => document.body?.innerText.trim() && performance.timeOrigin + performance.now(),
    { polling: 'raf' },
  )
  return (await painted.jsonValue()) as number
}

async function timeTerminal() {
  const terminal = await startTerminal({ program: 'scripts/start.mjs' })
  const painted = await paintTime(terminal.browser, /\/index\b/)
  await terminal.stop()
  return painted - terminal.started
}

async function timeBrowser() {
  const userDataDir = mkdtempSync(join(tmpdir(), 'browser-'))
  const started = Date.now()
  const args = [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), '--app=data:text/html,Ready']
  const browser = await launch({ executablePath: findEngine(), userDataDir, args })
  const painted = await paintTime(browser, /Ready$/)
  await browser.close()
  rmSync(userDataDir, { recursive: true, force: true })
  return painted - started
}

const terminal: number[] = []
const browser: number[] = []
// The first start builds what has changed.
await timeTerminal()
for (let run = 0; run < RUNS; run++) {
  // Both start in turns, so that a busy moment of the machine meets each.
  terminal.push(await timeTerminal())
  browser.push(await timeBrowser())
}
const [ours, empty] = [median(terminal), median(browser)]
report('first window beside an empty browser', ours / empty, 1.5, `${ours.toFixed(0)} ms`)
process.exit()
