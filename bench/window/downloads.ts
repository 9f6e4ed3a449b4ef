// A live board's main-thread time during five downloads, beside its time without them: npx tsx bench/window/downloads.ts
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { files, pathOf } from '@/backend/files/catalog'
import { inDialog } from '@/test/support/hands'
import { startTerminal } from '@/test/support/terminal'

const ROUNDS = 2
/** Shorter than the large file takes. */
const WATCHED = 6_000

const terminal = await startTerminal()
const page = await terminal.signIn()
// The home tab: the first watch list, live.
await page.waitForSelector('.quote-board-table .grid-row')
terminal.answerDialogs(join(terminal.home, 'Downloads'))
const { mainSite } = await page.evaluate(() => zuf.api.user.getNetwork())
const url = `http://127.0.0.1:${mainSite['@Port']}${pathOf(files.deals)}`
const box = inDialog(page, '下载文件')
const manager = inDialog(page, '下载管理器')

async function busyTime() {
  await pause(1_000)
  const before = await page.metrics()
  await pause(WATCHED)
  return ((await page.metrics()).TaskDuration! - before.TaskDuration!) * 1000
}

let [alone, together] = [0, 0]
await pause(5_000)
for (let round = 0; round < ROUNDS; round++) {
  alone += await busyTime()
  for (let count = 0; count < 5; count++) {
    await page.evaluate((request) => zuf.api.net.download(request), { url, filename: 'deals.bin' })
    await page.locator(`${box.dialog} [type="submit"]`).click()
    await box.gone()
  }
  await manager.pressIcon('关闭')
  together += await busyTime()
  await page.locator('[aria-label="下载管理"]').click()
  await manager.press('清空列表')
  await manager.pressIcon('关闭')
}
const ratio = (together / alone).toFixed(2)
console.log(`board ${alone.toFixed(0)} ms, with downloads ${together.toFixed(0)} ms: ${ratio}`)
await terminal.stop()
process.exit()
