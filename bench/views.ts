// Every view beside the board: how soon it shows figures and what it costs a second; then what closed tabs leave, and what hidden ones cost.
// npx tsx views.ts [CODE…]
import { setTimeout as wait } from 'node:timers/promises'
import { codes as allCodes, walkViews } from './everyView'
import { median, report } from './ratios'
import { timeToFirstFigures } from './support/firstFigures'
import { metersOf } from './support/meters'

const [HOME, BOARD, OWN_INDICES] = ['10000', '10200', '10703']
const chosen = process.argv.slice(2)
const codes = chosen.length ? [BOARD, ...chosen] : allCodes
const others = codes.filter((code) => code !== BOARD)
const HIDDEN_TABS = Math.min(29, others.length)
const ROUNDS = 5
/** A glance at every view finds those that are worth a longer look. */
const WATCHED_AGAIN = 5

const { terminal, page, open, hideViews, leave, faultsOf } = await walkViews()
const { timeOf, heap, compiledCode } = await metersOf(page)

/** Milliseconds a second. Each quote changes every three seconds. */
async function busy(seconds: number) {
  await wait(300)
  return (await timeOf(() => wait(seconds * 1000))) / seconds
}

/** Opens a view and lets it fill; answers the time to its first figures. */
async function visit(code: string) {
  const time = await timeToFirstFigures(page, code)
  const faults = await faultsOf(code, 5_000)
  if (faults.length) console.log(code, faults)
  return time
}

const dearestFirst = (values: Map<string, number>) => [...values].sort((a, b) => b[1] - a[1])

function reportWorst(what: string, values: Map<string, number>) {
  const board = values.get(BOARD)!
  const sorted = dearestFirst(values)
  const named = sorted.map(([code, value]) => `${code}: ${(value / board).toFixed(1)}`)
  console.log(`The board takes ${board.toFixed(0)} ms. ${named.join(', ')}`)
  report(what, sorted[0]![1] / board, 2, named.slice(0, 3).join(', '))
}

// The server keeps the index that is built here.
await open(OWN_INDICES)
await leave(OWN_INDICES)
await leave(HOME)

const openings = new Map(codes.map((code) => [code, [] as number[]]))
const glances = new Map<string, number>()
const heaps: { all: number; data: number }[] = []
for (let round = 0; round < ROUNDS; round++) {
  for (const code of codes) {
    openings.get(code)!.push(await visit(code))
    if (round === 1) glances.set(code, await busy(2))
    await leave(code)
  }
  if (round > 0 && round < ROUNDS - 1) continue
  const all = await heap()
  heaps.push({ all, data: all - (await compiledCode()) })
}

const usualOpenings = new Map([...openings].map(([code, times]) => [code, median(times)]))
reportWorst('slowest view to its first figures, beside the board', usualOpenings)

const dearest = dearestFirst(glances).slice(0, WATCHED_AGAIN)
const costs = new Map<string, number>()
for (const code of new Set([BOARD, ...dearest.map(([code]) => code)])) {
  await visit(code)
  costs.set(code, await busy(6))
  await leave(code)
}
reportWorst('dearest view a second, beside the board', costs)

const [once, last] = [heaps[0]!, heaps[1]!]
const remark = `${last.all.toFixed(0)} MB; without compiled code ${(last.data / once.data).toFixed(2)}`
report(`heap after every view ${ROUNDS} times, beside once`, last.all / once.all, 1.1, remark)

/** What the board in front costs a second. What else the machine does moves single seconds, not their median. */
async function settledCost() {
  // Hidden tabs give their codes back with some delay.
  await wait(3_000)
  const costs: number[] = []
  for (let time = 0; time < 11; time++) costs.push(await busy(3))
  return median(costs)
}

async function costAlone() {
  await visit(BOARD)
  // The web page that has hidden the views goes too.
  await hideViews()
  await page.evaluate(() =>
    zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }),
  )
  return settledCost()
}

const before = await costAlone()
const hidden = Array.from(
  { length: HIDDEN_TABS },
  (_, index) => others[Math.floor((index * others.length) / HIDDEN_TABS)]!,
)
for (const code of hidden) await visit(code)
await visit(BOARD)
const countHidden = await page.$$eval('main.main-area > *', (tabs) => tabs.length - 1)
const amongThem = await settledCost()

// The page grows quicker or slower with the time: so the board is watched alone before and after.
for (const code of hidden) await leave(code)
const alone = (before + (await costAlone())) / 2
report(`a board before ${countHidden} hidden tabs, beside none`, amongThem / alone, 1.1)

await terminal.stop()
process.exit()
