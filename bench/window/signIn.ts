// Press of "登 录" to the main window painted and to the prices on its home tab, beside the bare calls that a sign-in needs: npx tsx bench/window/signIn.ts
import type { Page } from 'puppeteer-core'
import { TerminalClient } from '@/backend/testing/client'
import { startTerminal } from '@/test/support/terminal'
import { median } from '../ratios'

const RUNS = Number(process.argv[2] ?? 5)
const password = 'Terminal-2026'
/** Two users: a second sign-in of the same one would end the first. */
const [loginName, otherName] = ['13800000001', '13800000002'] as const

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
  return [await since(painted), await since(watched), await since(usable)] as const
}

async function timeCalls(site: string) {
  const client = new TerminalClient(site)
  const started = performance.now()
  await client.signIn(otherName, password)
  return performance.now() - started
}

const whole: number[] = []
const watchList: number[] = []
const home: number[] = []
const calls: number[] = []
for (let run = 0; run < RUNS; run++) {
  const terminal = await startTerminal()
  const page = await terminal.page('index')
  const { mainSite } = await page.evaluate(() => zuf.api.user.getNetwork())
  const [painted, watched, usable] = await timeTerminal(page)
  whole.push(painted)
  watchList.push(watched)
  home.push(usable)
  calls.push(await timeCalls(`http://127.0.0.1:${mainSite['@Port']}`))
  await terminal.stop()
}
const [ours, bare] = [median(whole), median(calls)]
console.log(
  `sign-in ${ours.toFixed(0)} ms, watch list ${median(watchList).toFixed(0)} ms, all of home ${median(home).toFixed(0)} ms, its calls alone ${bare.toFixed(0)} ms`,
)
process.exit()
