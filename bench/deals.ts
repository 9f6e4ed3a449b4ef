/**
 * What a push costs the lists of a day's deals at 25,000 ticks, beside 1,000; and a step of a replayed day at its end,
 * beside its start. All as the time that the page's thread is busy, in the real terminal.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { startTerminal } from '@/test/support/terminal'
import { share } from '@/test/tour/stop'

const PUSHES = 20

const terminal = await startTerminal()
let second = 0
const nextBeat = () => {
  const time = new Date(Date.UTC(2026, 11, 25, 14, 0, (second += 3))).toISOString()
  return terminal.control('clock', { time: time.replace(/\D/g, '').slice(0, 14), speed: '0' })
}
await nextBeat()
const page = await terminal.signIn()
await page.setViewport({ width: 1440, height: 860 })
await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length)

// The thread's own time: what other programs take of the machine does not count.
const session = await page.createCDPSession()
await session.send('Performance.enable', { timeDomain: 'threadTicks' })
async function busy() {
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
}
const closeView = () =>
  page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }))

/** No day of the market is so long: the answers are replaced by ticks of a lot each, at 200 prices. */
const serveTicks = (count: number) =>
  page.evaluate(`{
    const real = (window.realFetch ??= fetch)
    window.fetch = async (address, options) => {
      const { pathname, searchParams: asked } = new URL(address, location)
      if (!pathname.endsWith('/quote/v1/tick')) return real(address, options)
      const day = Array.from({ length: ${count} }, (_, i) =>
        [20261225100000 + Math.floor((i * 60) / ${count}), 8 + (i % 200) / 100, 100, 900, 1, i % 2])
      const [from, size] = [+asked.get('start_pos'), +asked.get('data_count')]
      const rows = asked.get('search_direction') === '2' ? day.slice(from, from + size) : day.slice(-size)
      return Response.json({ data: { tick: { fields: [], [asked.get('prod_code')]: rows } } })
    }
  }`)

async function costOfPush(code: string, ticks: number) {
  await serveTicks(ticks)
  const view = await terminal.openView(code)
  await view.waitForSelector('[role=cell]')
  // The list holds the whole day after a pause.
  for (const label of code === '10104' ? ['暂停', '播放'] : [])
    await page.locator(`[aria-label=${label}]`).click()
  await wait(1_500)
  const before = await busy()
  for (let push = 0; push < PUSHES; push++) {
    await nextBeat()
    await wait(200)
  }
  const cost = ((await busy()) - before) / PUSHES
  await closeView()
  return cost
}

const report = (name: string, small: number, large: number) =>
  console.log(
    `${name}: ${large.toFixed(1)} ms beside ${small.toFixed(1)} ms, ${(large / small).toFixed(2)}`,
  )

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
