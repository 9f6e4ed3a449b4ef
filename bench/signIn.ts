// Press of "登 录" to the main window painted, beside the bare calls that a sign-in needs: npx tsx signIn.ts
import { TerminalClient } from '@/backend/testing/client'
import { startTerminal } from '@/test/support/terminal'

const RUNS = Number(process.argv[2] ?? 10)
const password = 'Terminal-2026'
/** In turns: the terminal reuses a sign-in of the same user. */
const accounts = ['13800000001', '13800000002']

const terminal = await startTerminal()
const page = await terminal.page('index')

async function timeTerminal(loginName: string) {
  await page.waitForSelector('[type="submit"]:enabled')
  await page.locator('[placeholder="请输入手机号/邮箱"]').fill(loginName)
  await page.locator('[placeholder="请输入密码"]').fill(password)
  const pressed = await page.evaluate(() => {
    document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()
    return performance.now()
  })
  const painted = await page.waitForFunction(
    () =>
      location.hash === '#/main' && !document.querySelector('[type="submit"]') && performance.now(),
    { polling: 'raf' },
  )
  const time = ((await painted.jsonValue()) as number) - pressed
  await page.evaluate(() => (location.hash = '#/'))
  return time
}

async function timeCalls(site: string, loginName: string) {
  const client = new TerminalClient(site)
  const started = performance.now()
  await client.signIn(loginName, password)
  return performance.now() - started
}

const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!

const { mainSite } = await page.evaluate(() => zuf.api.user.getNetwork())
const site = `http://127.0.0.1:${mainSite['@Port']}`
const whole: number[] = []
const calls: number[] = []
for (let run = 0; run < RUNS; run++) {
  const loginName = accounts[run % accounts.length]!
  whole.push(await timeTerminal(loginName))
  calls.push(await timeCalls(site, loginName))
}
await terminal.stop()
const [ours, bare] = [median(whole), median(calls)]
console.log(`sign-in ${ours.toFixed(0)} ms, its calls alone ${bare.toFixed(0)} ms`)
process.exit()
