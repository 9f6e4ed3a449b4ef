// What the two tickers add to the main thread's time beside a board.
import { setTimeout as wait } from 'node:timers/promises'
import { startTerminal } from '@/test/support/terminal'
import { median } from './ratios'

const [ROUNDS, WATCHED] = [9, 3_000]
const terminal = await startTerminal()
await terminal.control('clock', { time: '20261225103000', speed: '1' })
const page = await terminal.signIn()
await page.setViewport({ width: 1440, height: 860 })
await page.waitForSelector('.quote-board-table .grid-row')
// The tables of all markets come first.
await wait(8_000)

/** Milliseconds a second, by the thread's own clock: other programs do not count. */
async function busyWith(social: string[]) {
  await page.evaluate(
    `document.querySelector('#app').__vue_app__.config.globalProperties.$pinia.state.value.root.business.social = ${JSON.stringify(social)}`,
  )
  await wait(1_000)
  const before = await threadTime()
  await wait(WATCHED)
  return (((await threadTime()) - before) * 1e6) / WATCHED
}

const session = await page.createCDPSession()
await session.send('Performance.enable')
async function threadTime() {
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'ThreadTime')!.value
}

const [alone, together]: [number[], number[]] = [[], []]
for (let round = 0; round < ROUNDS; round++) {
  alone.push(await busyWith([]))
  together.push(await busyWith(['symbol', 'consultation']))
}
// Neighbours in time have had the same machine.
const ratio = median(together.map((time, round) => time / alone[round]!))
console.log(
  `a board: ${median(alone).toFixed(1)} ms a second; with the tickers ${ratio.toFixed(2)} times that`,
)

await terminal.stop()
process.exit()
