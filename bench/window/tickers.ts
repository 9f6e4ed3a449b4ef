// What the two tickers add to the main thread's time beside a board.
import { setTimeout as wait } from 'node:timers/promises'
import { startTerminal } from '@/test/support/terminal'
import { median } from '../ratios'
import { metersOf } from '../support/meters'

const [ROUNDS, WATCHED] = [9, 3_000]
const terminal = await startTerminal()
await terminal.control('clock', { time: '20261225103000', speed: '1' })
const page = await terminal.signIn()
await page.setViewport({ width: 1440, height: 860 })
await page.waitForSelector('.quote-board-table .grid-row')
// The tables of all markets come first.
await wait(8_000)
const { timeOf } = await metersOf(page)

/** Milliseconds a second, by the thread's own clock: other programs do not count. */
async function busyWith(social: string[]) {
  await page.evaluate(
    `document.querySelector('#app').__vue_app__.config.globalProperties.$pinia.state.value.root.business.social = ${JSON.stringify(social)}`,
  )
  await wait(1_000)
  return ((await timeOf(() => wait(WATCHED))) * 1000) / WATCHED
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
