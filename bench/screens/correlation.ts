// A matrix of 50 by 50 securities beside the 100 requests that it needs, and how often it is painted.
import { setTimeout as wait } from 'node:timers/promises'
import { median } from 'simple-statistics'
import { timeRangeOf } from '@/components/common/dates/timeRanges'
import { startTerminal } from '@/test/support/terminal'
import { builtInTemplates, newTemplate } from '@/views/correlation/templates'

const [ROUNDS, SIDE, YEAR] = [5, 50, 2]

const terminal = await startTerminal()
const page = await terminal.signIn()
await page.setViewport({ width: 1440, height: 860 })
await page.waitForSelector('.quote-board-table .grid-row')
// The tables of all markets come first.
await wait(5_000)

const all = await page.evaluate(() => zuf.api.fin.plate.getPlateProductsById(1101001))
/**
 * The first 50 become the rows and the next 50 the columns, so 2,500 cells rest on the bars of 100
 * shares.
 */
const shares = all.slice(0, 2 * SIDE).map((share) => ({ ...share, hq_type_code: 'ESA.M' }))
const range = timeRangeOf(YEAR)
const large = {
  ...newTemplate('large'),
  rowData: shares.slice(0, SIDE),
  colData: shares.slice(SIDE),
  timeRangeData: range,
}
/**
 * Both added templates are found again by their names in the strip; `empty` is there to be
 * switched to between rounds. The record becomes text twice below: once as the stored value, once
 * as a literal in the script.
 */
const record = { tabData: [...builtInTemplates, large, newTemplate('empty')], tabIndex: 3 }
// The page reads what is stored only when it is loaded, and writes it when it goes.
await page.evaluateOnNewDocument(
  `zuf.api.storage.set('allStorage', ${JSON.stringify(JSON.stringify({ correlationAnalysis: record }))})`,
)
await page.reload()
await page.waitForSelector('[role=tabpanel]', { visible: true })
await terminal.openView('10404')
await page.waitForSelector('.template-strip ::-p-text(large)')

const requests = shares.map(({ prod_code, finance_mic }) => ({
  prod_code: `${prod_code}.${finance_mic}`,
  get_type: 'range',
  candle_period: 6,
  candle_mode: 1,
  fields: 'min_time,preclose_px,open_px,high_px,low_px,close_px',
  start_date: range.startDate,
  end_date: range.endDate,
}))
const fetchAlone = () =>
  page.evaluate(async (asked) => {
    // Taken from the page's own clock, as for the matrix, so the way between this program and the
    // browser is in neither figure.
    const begun = performance.now()
    await Promise.all(asked.map((request) => zuf.api.fin.quote.getKline(request)))
    return performance.now() - begun
  }, requests)

async function fillMatrix() {
  // Leaving for the empty template makes the click on the large one a change that fills the matrix
  // anew.
  await page.locator('.template-strip ::-p-text(empty)').click()
  const tab = await page.waitForSelector('.template-strip ::-p-text(large)')
  return tab!.evaluate(async (shown) => {
    // Taken before the click, so this element has to outlive the change of template.
    const body = document.querySelector('.matrix tbody')!
    const counts = { paints: 0, frames: 0 }
    // Counts deliveries, not changes: whatever is altered before the observer gets its turn is one
    // paint.
    const observer = new MutationObserver(() => counts.paints++)
    observer.observe(body, { subtree: true, childList: true, characterData: true })
    const begun = performance.now()
    ;(shown as HTMLElement).click()
    // A frame passes before the first look, as the body may hold no dash yet right after the
    // click. A dash stands for a cell that still waits.
    do {
      await new Promise(requestAnimationFrame)
      counts.frames++
    } while (body.textContent!.includes('—'))
    observer.disconnect()
    return { time: performance.now() - begun, ...counts }
  })
}

// A first fetch that is not recorded, so that its one-time costs do not fall on the first round.
await fetchAlone()
const rounds = []
for (let round = 0; round < ROUNDS; round++)
  rounds.push({ alone: await fetchAlone(), ...(await fillMatrix()) })
await terminal.stop()

console.table(rounds)
/**
 * Each round is compared with its own requests: 900 ms beside 600 ms give 1.5.
 */
const ratio = median(rounds.map(({ time, alone }) => time / alone))
console.log(`the matrix takes ${ratio.toFixed(2)} times as long as its requests alone`)
process.exit()
