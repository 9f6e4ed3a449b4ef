// Press of "登 录" to the main window painted, beside the bare calls that a sign-in needs: npx tsx signIn.ts
import type { Page } from 'puppeteer-core'
import { TerminalClient } from '@/backend/testing/client'
import { startTerminal } from '@/test/support/terminal'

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
  return ((await painted.jsonValue()) as number) - pressed
}

async function timeCalls(site: string) {
  const client = new TerminalClient(site)
  const started = performance.now()
  await client.signIn(otherName, password)
  return performance.now() - started
}

const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!

const whole: number[] = []
const calls: number[] = []
for (let run = 0; run < RUNS; run++) {
  const terminal = await startTerminal()
  const page = await terminal.page('index')
  const { mainSite } = await page.evaluate(() => zuf.api.user.getNetwork())
  whole.push(await timeTerminal(page))
  calls.push(await timeCalls(`http://127.0.0.1:${mainSite['@Port']}`))
  await terminal.stop()
}
const [ours, bare] = [median(whole), median(calls)]
console.log(`sign-in ${ours.toFixed(0)} ms, its calls alone ${bare.toFixed(0)} ms`)
process.exit()
