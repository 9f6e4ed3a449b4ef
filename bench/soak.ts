// A hard day: every view in turn, with the market at speed 60 from one afternoon into the next trading
// morning, while sockets are cut and requests fail, come late or never. Then all must be alive again.
// npx tsx soak.ts [SEED] [CODE…]
import { setTimeout as wait } from 'node:timers/promises'
import { sequence } from '@/backend/market/random'
import { codes as allCodes, walkViews } from './everyView'

const [seed = '1', ...chosen] = process.argv.slice(2)
const codes = chosen.length ? chosen : allCodes
const random = sequence(Number(seed) * 7919)
const pick = <T>(items: readonly T[]) => items[Math.floor(random() * items.length)]!

/** So many views stay open through one night. */
const TABS = 16
/** Where the clock is put, and the seconds that it runs from there: the close, the evening, the new day. */
const HOURS = [
  ['20261224145000', 20],
  ['20261224205500', 10],
  ['20261225085500', 40],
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

const { terminal, page, open, leave, faultsOf } = await walkViews()
const faults: string[] = []
let doing = ''
page.on('pageerror', (error) => faults.push(`${doing}: ${String(error)}`))

async function makeTrouble() {
  if (random() < 0.15) return terminal.control('drop', { socket: 'quotes' })
  const path = pick(random() < 0.7 ? PATHS : OTHER_PATHS)
  const kind = pick(['fail', 'late', 'silence'])
  return terminal.control('trouble', { path, kind, times: '3', delay: '2500' })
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

  for (const [time, seconds] of HOURS) {
    await terminal.control('clock', { time, speed: '60' })
    for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
      await makeTrouble()
      await terminal.openView((doing = pick(tabs)))
      await wait(random() * 1500)
    }
  }

  await terminal.control('trouble')
  await terminal.control('clock', { time: '20261225103000', speed: '1' })
  // What was never answered runs into its deadline.
  await wait(11_000)
  for (const code of tabs) {
    await terminal.openView((doing = code))
    if ((await faultsOf(code, 4_000)).length) await retry(code)
    const lacking = await faultsOf(code, 15_000)
    if (lacking.length) await terminal.picture(`soak ${code}`, page)
    faults.push(...lacking.map((fault) => `${code}: ${fault}`))
    await leave(code)
  }
  console.log(`${tabs.join(' ')}: ${faults.length} faults so far`)
}

console.log([...new Set(faults)].join('\n') || 'No page error, and every view is alive.')
await terminal.stop()
process.exit(faults.length ? 1 : 0)
