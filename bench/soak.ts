// A hard day: every view in turn, with the market at speed 60 from one afternoon into the next trading
// morning, while sockets are cut and requests fail, come late or never, and a user clicks about. No name
// may stand over the figures of another, and then all must be alive again.
// npx tsx soak.ts [SEED] [CODE…]
import { setTimeout as wait } from 'node:timers/promises'
import { sequence } from '@/backend/market/random'
import { tabOf } from '@/test/tour/walk'
import { codes as allCodes, walkViews } from './everyView'
import { watchForOldFigures } from './support/oldFigures'

const [seed = '1', ...chosen] = process.argv.slice(2)
const codes = chosen.length ? chosen : allCodes
const random = sequence(Number(seed) * 7919)
const pick = <T>(items: readonly T[]) => items[Math.floor(random() * items.length)]!

const QUOTE_PAGE = '10100'
const ROWS = '[role=rowgroup] [role=row], tbody tr, [role=option]'
/** What the user does in a view before going to the next. */
const ACTS = 3
/** So many views stay open through one night. */
const TABS = 16
/** Where the clock is put, and the seconds that it runs from there: the close, the evening, the new day. */
const HOURS = [
  ['20261224145000', 40],
  ['20261224205500', 20],
  ['20261225085500', 60],
] as const
const PATHS = [
  '/quote/',
  '/quote/v1/sort',
  '/quote/v1/block/',
  '/quote/v1/kline',
  '/quote/v1/trend',
]
const OTHER_PATHS = [
  '/quote/v1/market/',
  '/report/',
  '/queryservice/',
  '/webservice/',
  '/userrecords',
]

/** What the user's clicks may rightly have emptied. */
const MAY_BE_EMPTY = { '.swaps': 'some pairs of currencies have none' }

const { terminal, page, open, leave, faultsOf } = await walkViews()
const faults: string[] = []
let doing = ''
let told = 0
page.on('pageerror', (error) => faults.push(`${doing}: ${String(error)}`))
const watch = await page.evaluateHandle(watchForOldFigures)

async function makeTrouble() {
  if (random() < 0.15) return terminal.control('drop', { socket: 'quotes' })
  const path = pick(random() < 0.7 ? PATHS : OTHER_PATHS)
  const kind = pick(['fail', 'late', 'silence'])
  return terminal.control('trouble', { path, kind, times: '3', delay: '2500' })
}

/** Clicks one of the elements that the pointer can reach. */
async function clickAny(code: string, selector: string, count = 1) {
  const points = await page.$$eval(`${tabOf(code)} :is(${selector})`, (elements) =>
    elements.flatMap((element) => {
      const { left, top, width, height } = element.getBoundingClientRect()
      const [x, y] = [left + Math.min(width / 2, 100), top + height / 2]
      return element.contains(document.elementFromPoint(x, y)) ? { x, y } : []
    }),
  )
  if (!points.length) return
  const { x, y } = pick(points)
  await page.mouse.click(x, y, { count })
}

const pageDown = () => page.keyboard.press('PageDown')
/** Long enough for an old figure to be seen. */
const read = () => wait(700 + random() * 800)

const acts = [
  (code: string) => clickAny(code, ROWS),
  (code: string) => clickAny(code, ROWS),
  (code: string) => clickAny(code, '[role=tab]'),
  pageDown,
]

/** A row leads to the quote page, where the keys go on through its list. */
async function followRow(code: string) {
  await clickAny(code, ROWS, 2)
  for (let steps = 0; steps < 2; steps++) {
    await read()
    await makeTrouble()
    await pageDown()
  }
  await read()
}

async function visit(code: string) {
  await terminal.openView((doing = code))
  for (let done = 0; done < ACTS; done++) {
    await makeTrouble()
    await pick(acts)(code)
    await read()
  }
  if (random() < 0.4) await followRow(code)
}

/** A user who reads "重试" presses it. */
async function retry(code: string) {
  await page.$$eval(`[data-code="${code}"] button`, (buttons) => {
    for (const button of buttons) if (button.textContent!.trim() === '重试') button.click()
  })
}

for (let first = 0; first < codes.length; first += TABS) {
  const tabs = codes.slice(first, first + TABS)
  await terminal.control('clock', { time: HOURS[0][0], speed: '1' })
  for (const code of tabs) await open((doing = code))

  let turn = 0
  for (const [hour, [time, seconds]] of HOURS.entries()) {
    await terminal.control('clock', { time, speed: '60' })
    // However slow the machine is, every view gets its turn.
    const share = (tabs.length * (hour + 1)) / HOURS.length
    for (const end = Date.now() + seconds * 1000; Date.now() < end || turn < share;)
      await visit(tabs[turn++ % tabs.length]!)
  }

  await terminal.control('trouble')
  await terminal.control('clock', { time: '20261225103000', speed: '1' })
  // What was never answered runs into its deadline.
  await wait(11_000)
  for (const code of tabs) {
    await terminal.openView((doing = code))
    if ((await faultsOf(code, 4_000, MAY_BE_EMPTY)).length) await retry(code)
    const lacking = await faultsOf(code, 15_000, MAY_BE_EMPTY)
    if (lacking.length) await terminal.picture(`soak ${code}`, page)
    faults.push(...lacking.map((fault) => `${code}: ${fault}`))
    await leave(code)
  }
  await leave(QUOTE_PAGE)
  faults.push(...(await watch.evaluate((seen) => seen.faults.splice(0))))
  console.log([`${tabs.join(' ')}: ${turn} visits`, ...new Set(faults.slice(told))].join('\n  '))
  told = faults.length
}

console.log('New names watched:', await watch.evaluate((seen) => seen.renamings))
console.log(
  faults.length ? `${faults.length} faults.` : 'No page error, no old figure, every view alive.',
)
await terminal.stop()
process.exit(faults.length ? 1 : 0)
