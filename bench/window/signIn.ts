// Press of "登 录" to the main window painted and to the prices on its home tab, with servers at three distances, beside the
// bare calls that a sign-in needs: npx tsx bench/window/signIn.ts [RUNS]
import type { Page } from 'puppeteer-core'
import { startBackend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import { startFarSite } from '@/test/support/farSite'
import { startTerminal } from '@/test/support/terminal'
import { median, report } from '../ratios'

const RUNS = Number(process.argv[2] ?? 5)
const password = 'Terminal-2026'
const loginName = '13800000001'

async function timeTerminal(page: Page) {
  await page.waitForSelector('[type="submit"]:enabled')
  await page.locator('[placeholder="请输入手机号/邮箱"]').fill(loginName)
  await page.locator('[placeholder="请输入密码"]').fill(password)
  // Nobody types a name and a password faster than the rest of the code loads.
  await page.waitForNetworkIdle()
  const pressed = await page.evaluate(() => {
    document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()
    return performance.now()
  })
  const painted = await page.waitForFunction(
    () =>
      location.hash === '#/main' && !document.querySelector('[type="submit"]') && performance.now(),
    { polling: 'raf' },
  )
  const watched = await page.waitForFunction(
    () =>
      /\d\.\d\d/.test(document.querySelector('.home .grid-row.active')?.textContent ?? '') &&
      performance.now(),
    { polling: 'raf' },
  )
  // Every board in sight has a price.
  const usable = await page.waitForFunction(
    () => {
      const boards = [...document.querySelectorAll('.home .quote-board-table')]
      const isQuoted = boards.every(({ textContent }) => /\d\.\d\d/.test(textContent!))
      return boards.length > 0 && isQuoted && performance.now()
    },
    { polling: 'raf' },
  )
  const since = async (moment: typeof painted) => ((await moment.jsonValue()) as number) - pressed
  return [await since(painted), await since(watched), await since(usable)]
}

async function timeCalls() {
  const backend = await startBackend()
  const client = new TerminalClient(backend.url)
  const started = performance.now()
  await client.signIn(loginName, password)
  const time = performance.now() - started
  await backend.close()
  return time
}

/** Round trips to the servers, in milliseconds: beside this computer, in the same country, on another continent. */
const distances = [0, 50, 150] as const
const times = new Map(distances.map((distance) => [distance, [] as number[][]]))
const calls: number[] = []
for (let run = 0; run < RUNS; run++) {
  calls.push(await timeCalls())
  // All distances take turns, so that a busy moment of the machine meets each.
  for (const [roundTrip, runs] of times) {
    const site = await startFarSite({ roundTrip })
    const terminal = await startTerminal(site)
    runs.push(await timeTerminal(await terminal.page('index')))
    await terminal.stop()
    await site.close()
  }
}

/** Whole milliseconds of the sign-in, the watch list and all of home. */
const mediansOf = (distance: (typeof distances)[number]) =>
  [0, 1, 2].map((part) => Math.round(median(times.get(distance)!.map((run) => run[part]!))))

for (const distance of distances) {
  const [painted, watched, usable] = mediansOf(distance)
  console.log(
    `${distance} ms away: sign-in ${painted} ms, watch list ${watched} ms, all of home ${usable} ms`,
  )
}
console.log(`its calls alone: ${median(calls).toFixed(0)} ms`)
const [near, far] = [0, 150] as const
const roundTrips = (mediansOf(far)[1]! - mediansOf(near)[1]!) / far
report('round trips from the sign-in to the first prices', roundTrips, 10)
process.exit()
