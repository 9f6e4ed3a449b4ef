/**
 * The international futures screen, six boards and a chart, beside one board with as many cells, in the real terminal.
 * The market runs so fast that every row of the board trades twenty times a second; the screen's rows share as many trades.
 *
 * With the code of another screen, that one beside a board with a row for each of its codes, all pushed twice a second.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { watchHeldCodes } from '@/test/support/heldCodes'
import { startTerminal } from '@/test/support/terminal'
import { metersOf } from '../support/meters'

const [ROUNDS, WATCHED] = [3, 4_000]
const other = process.argv[2]
const [SCREEN, BOARD, WEB_PAGE] = [other ?? '10309', '10202', '']
const SPEED = other ? 6 : 60
const [WIDTH, HEIGHT, ROW_HEIGHT] = [1366, 728, 26]

const terminal = await startTerminal()
const page = await terminal.signIn()
await page.setViewport({ width: WIDTH, height: HEIGHT })
// The tables of all markets come first.
await wait(8_000)
const { timeOf } = await metersOf(page)

async function open(code: string, height = HEIGHT, speed = SPEED) {
  await page.setViewport({ width: WIDTH, height })
  await page.evaluate(async (code) => {
    const { mainSite } = await zuf.api.user.getNetwork()
    const blank = { url: `http://127.0.0.1:${mainSite['@Port']}/`, isThird: true }
    const tab = code ? { code, params: { functionParam: 'XZCE' } } : blank
    await zuf.api.platform.publish('vyr/main/tab/create', tab)
  }, code)
  await terminal.control('clock', { time: '20261225133500', speed: String(speed) })
  await wait(3_000)
}

/** The page's own milliseconds in a second. */
async function busyWith(code: string, height?: number, speed?: number) {
  await open(code, height, speed)
  return ((await timeOf(() => wait(WATCHED))) * 1000) / WATCHED
}

const count = (code: string, what: string) =>
  page.$$eval(`[data-code="${code}"] .quote-board-table ${what}`, (all) => all.length)

// The tickers would outweigh what is measured.
await page.evaluate(
  `document.querySelector('#app').__vue_app__.config.globalProperties.$pinia.state.value.root.business.social = []`,
)
const idle = Math.min(await busyWith(WEB_PAGE), await busyWith(WEB_PAGE))
const subscriptions = await watchHeldCodes(page)
await open(SCREEN)
const codes = Object.keys(subscriptions.held()).length
await subscriptions.stop()
const cells = await count(SCREEN, '.grid-cell')
await open(BOARD)
await page.locator(`[data-code="${BOARD}"] .edge button`).click()
const rows = await count(BOARD, '.grid-row')
const wantedRows = other ? codes : Math.round((rows * cells) / (await count(BOARD, '.grid-cell')))
const height = HEIGHT + (wantedRows - rows) * ROW_HEIGHT
const screenSpeed = (SPEED * wantedRows) / codes

const least = { board: Infinity, screen: Infinity, 'hidden screen': Infinity }
for (let round = 0; round < ROUNDS; round++) {
  least.board = Math.min(least.board, (await busyWith(BOARD, height)) - idle)
  if (!round)
    console.log(
      `${other ? `${codes} codes` : `${cells} cells`} beside ${await count(BOARD, '.grid-cell')} in ${wantedRows} rows`,
    )
  least.screen = Math.min(least.screen, (await busyWith(SCREEN, HEIGHT, screenSpeed)) - idle)
  least['hidden screen'] = Math.min(least['hidden screen'], (await busyWith(WEB_PAGE)) - idle)
}
console.log(`ms a second, beyond the ${idle.toFixed(1)} of the window itself:`)
for (const [name, time] of Object.entries(least))
  console.log(`${name}: ${time.toFixed(1)}, ${(time / least.board).toFixed(2)} of the board`)
process.exit((await terminal.stop()) ?? 0)
