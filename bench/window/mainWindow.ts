// Sign-in to a usable board tab, and what one more tab costs while it is hidden: npx tsx bench/window/mainWindow.ts 10201 10300
import { startTerminal } from '@/test/support/terminal'

/** Views that open behind the others. */
const codes = process.argv.slice(2)
if (!codes.length) codes.push('10201', '10205', '10300', '10301', '10303', '10307')

const WATCHED = 10_000

const terminal = await startTerminal()
const page = await terminal.page('index')

await page.locator('[placeholder="请输入手机号/邮箱"]').fill('13800000001')
await page.locator('[placeholder="请输入密码"]').fill('Terminal-2026')
await page.waitForSelector('[type="submit"]:enabled')
const pressed = await page.evaluate(() => {
  document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()
  return performance.now()
})
await page.waitForFunction(() => location.hash === '#/main')
const board = await terminal.openView('10200')
await page.waitForFunction((panel) => panel.textContent!.trim(), { polling: 'raf' }, board)
const usable = (await page.evaluate(() => performance.now())) - pressed
console.log(`sign-in to a board: ${usable.toFixed(0)} ms`)

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** Main-thread time a second, and the memory that is left after a collection. */
async function measure() {
  const session = await page.createCDPSession()
  await pause(2_000)
  const before = await page.metrics()
  await pause(WATCHED)
  const after = await page.metrics()
  await session.send('HeapProfiler.collectGarbage')
  const { JSHeapUsedSize } = await page.metrics()
  await session.detach()
  const busy = after.TaskDuration! - before.TaskDuration!
  return { busy: (busy * 1e6) / WATCHED, memory: JSHeapUsedSize! / 2 ** 20 }
}

// Every view is shown once: one that has never been seen costs nothing.
await terminal.openView('10000')
const alone = await measure()
for (const code of codes) {
  await terminal.openView(code)
  await pause(1_000)
}
await terminal.openView('10000')
const together = await measure()
const each = (member: keyof typeof alone) => (together[member] - alone[member]) / codes.length
console.log(
  `one more hidden tab: ${each('busy').toFixed(2)} ms a second, ${each('memory').toFixed(2)} MB`,
)
await terminal.stop()
process.exit()
