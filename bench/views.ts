// Every view beside the board: how soon it is full and what it costs a second; then hidden tabs, and what closed ones leave.
// npx tsx views.ts [CODE…]
import { setTimeout as wait } from 'node:timers/promises'
import { codes as allCodes, walkViews } from './everyView'
import { median, report } from './ratios'

const BOARD = '10200'
const chosen = process.argv.slice(2)
const codes = chosen.length ? [BOARD, ...chosen] : allCodes
const others = codes.filter((code) => code !== BOARD && code !== '10000')
const HIDDEN_TABS = Math.min(28, others.length)
const ROUNDS = 5

const { terminal, page, open, leave, faultsOf } = await walkViews()
const session = await page.createCDPSession()
await session.send('Performance.enable')

async function metric(wanted: string) {
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === wanted)!.value
}

/** Milliseconds a second, by the thread's own clock. Quotes come every three seconds. */
async function busy(seconds = 3) {
  await wait(500)
  const before = await metric('ThreadTime')
  await wait(seconds * 1000)
  return (((await metric('ThreadTime')) - before) * 1000) / seconds
}

async function timeToFigures(code: string) {
  const begun = performance.now()
  await open(code)
  const faults = await faultsOf(code, 5_000)
  if (faults.length) console.log(code, faults)
  return performance.now() - begun
}

async function heap() {
  await session.send('HeapProfiler.collectGarbage')
  return metric('JSHeapUsedSize')
}

const openings = new Map(codes.map((code) => [code, [] as number[]]))
const costs = new Map<string, number>()
const heaps: number[] = []
for (let round = 0; round < ROUNDS; round++) {
  for (const code of codes) {
    openings.get(code)!.push(await timeToFigures(code))
    if (round === 1) costs.set(code, await busy(code === BOARD ? 9 : 3))
    await leave(code)
  }
  heaps.push(await heap())
}

function reportWorst(what: string, values: Map<string, number>) {
  const ratios = [...values].map(([code, value]) => [code, value / values.get(BOARD)!] as const)
  ratios.sort((a, b) => b[1] - a[1])
  console.log(what, ratios.map(([code, ratio]) => `${code} ${ratio.toFixed(1)}`).join(', '))
  const worst = ratios.slice(0, 3).map(([code, ratio]) => `${code}: ${ratio.toFixed(1)}`)
  report(what, ratios[0]![1], 2, worst.join(', '))
}

const usualOpenings = new Map([...openings].map(([code, times]) => [code, median(times)]))
reportWorst('slowest view to its figures, beside the board', usualOpenings)
reportWorst('dearest view a second, beside the board', costs)
report(`heap after every view ${ROUNDS} times, beside once`, heaps.at(-1)! / heaps[0]!, 1.1)

// With the home tab and the board they fill the window, so the web page that hid the views goes.
await page.evaluate(() =>
  zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }),
)
await timeToFigures(BOARD)
const alone = await busy(15)
for (let place = 0; place < HIDDEN_TABS; place++)
  await timeToFigures(others[Math.floor((place * others.length) / HIDDEN_TABS)]!)
await timeToFigures(BOARD)
report(`a board before ${HIDDEN_TABS + 1} hidden tabs, beside one`, (await busy(15)) / alone, 1.1)

await terminal.stop()
process.exit()
