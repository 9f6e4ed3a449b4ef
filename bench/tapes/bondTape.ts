/** What a push costs the screen of a busy interbank bond with 10,000 deals on its tape, beside 100. */
import { report, startTapeBench } from './tapeHost'

const { terminal, page, closeView, serveTicks, costOfBeat } = await startTapeBench()
/**
 * The list may still be empty after sign-in, so this waits until it has a first bond.
 */
const found = await page.waitForFunction(
  () => zuf.api.fin.cache.getProductList(['BONDCFES.FBR'])[0],
)
const params = { currentStock: await found.jsonValue() }

const rowCount = () =>
  page.$eval('[aria-label=分笔成交] .count', ({ textContent }) => parseInt(textContent!))

async function costOfPush(deals: number) {
  // The deals must be served before the tab opens and loads its tape.
  await serveTicks(deals, '.T.')
  await page.evaluate((wish) => zuf.api.platform.publish('vyr/main/tab/create', wish), {
    code: '10100',
    params,
  })
  await page.waitForSelector('[aria-label=分笔成交] li:nth-child(2)')
  const before = await rowCount()
  const cost = await costOfBeat()
  // A beat that adds no row has not reached the tape, and its time would say nothing.
  if ((await rowCount()) === before) throw new Error('The bond was not dealt')
  await closeView()
  return cost
}

// The first run only warms up the page; its cost is dropped.
await costOfPush(100)
report('a push into a tape', await costOfPush(100), await costOfPush(10_000))
process.exit((await terminal.stop()) ?? 0)
