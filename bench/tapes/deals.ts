/**
 * What a push costs the lists of a day's deals at 25,000 ticks, beside 1,000; and a step of a replayed day at its end,
 * beside its start. All as the time that the page's thread is busy, in the real terminal.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { share } from '@/test/tour/stop'
import { report, startTapeBench } from './tapeHost'

const { terminal, page, busy, closeView, serveTicks, costOfBeat } = await startTapeBench()

async function costOfPush(code: string, ticks: number) {
  await serveTicks(ticks)
  const view = await terminal.openView(code)
  await view.waitForSelector('[role=cell]')
  // The list holds the whole day after a pause.
  for (const label of code === '10104' ? ['暂停', '播放'] : [])
    await page.locator(`[aria-label=${label}]`).click()
  const cost = await costOfBeat()
  await closeView()
  return cost
}

for (const code of ['10102', '10104']) {
  await costOfPush(code, 1_000)
  report(`a push in ${code}`, await costOfPush(code, 1_000), await costOfPush(code, 25_000))
}

await terminal.control('clock', { time: '20261225160000', speed: '0' })
await page.evaluate(
  (currentStock) =>
    zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params: { currentStock } }),
  share,
)
await page.locator('.quote-page button::-p-text(复盘)').click()
await page.waitForSelector('.playback-bar [aria-label=暂停]')
await page.click('.playback-bar .el-select')
await page.locator('.el-select-dropdown__item::-p-text(60倍)').click()

async function costOfStep(percent: number) {
  await page.$eval(
    '.playback-bar input[type=range]',
    (slider, value) => {
      slider.valueAsNumber = value
      slider.dispatchEvent(new Event('input'))
    },
    percent,
  )
  await wait(500)
  const before = await busy()
  const steps = await page.evaluate(async () => {
    let count = 0
    const slot = zuf.channel.subscribe('playBackEvent', () => count++)
    await new Promise((resolve) => setTimeout(resolve, 5_000))
    zuf.channel.unSubscribe('playBackEvent', slot)
    return count
  })
  return ((await busy()) - before) / steps
}
await costOfStep(0)
report('a step of a replayed day', await costOfStep(0), await costOfStep(96))
process.exit((await terminal.stop()) ?? 0)
