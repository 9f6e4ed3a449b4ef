/** What a jump to the middle of 20,000 bonds costs the page, beside 2,000, in the real terminal. */
import { watchHeldCodes } from '@/test/support/heldCodes'
import { startTerminal } from '@/test/support/terminal'
import { median, report } from '../ratios'
import { metersOf } from '../support/meters'

const ROUNDS = 7
const BOARD = '[aria-label=交易所债券] .quote-table'

const terminal = await startTerminal()
await terminal.control('clock', { time: '20261225103000', speed: '0' })
const page = await terminal.signIn()
const { held } = await watchHeldCodes(page)
const { time: taskTime } = await metersOf(page)

// The search claims any length, and every page of it is the first one of the real list.
await page.evaluate(`{
  const ask = fetch
  window.search = { length: 0, pages: 0 }
  window.fetch = async (address, options) => {
    if (!String(options?.body).includes('Bond.Search')) return ask(address, options)
    search.pages++
    const body = options.body.replace(/"PageNo":\\d+/, '"PageNo":1')
    const reply = await (await ask(address, { ...options, body })).json()
    reply.data.attributes.queryfound = search.length
    return Response.json(reply)
  }
  document.querySelector('#app').__vue_app__.config.globalProperties.$pinia.state.value.root.business.social = []
}`)
// The view opens only now, so that its first search already passes through the replaced `fetch`;
// it is told of 0 bonds until `costOfJump` sets a length.
await terminal.openView('10210')

/** Waits until a row at least so far down leads the board, and has its quote. */
const filled = (least: number) =>
  page.waitForFunction(
    (board, number) => {
      // Without a row the number is NaN and the comparison fails, so the quote is only read from
      // cells that exist.
      const cells = document.querySelector(`${board} .grid-row`)?.children
      return Number(cells?.[0]!.textContent) >= number && cells![2]!.textContent !== '--'
    },
    { polling: 'mutation' },
    BOARD,
    least,
  )

/**
 * The worst of all jumps, the unreported first one included.
 */
let [mostPages, mostUnseen] = [0, 0]

async function costOfJump(length: number) {
  await page.evaluate(`search.length = ${length}`)
  await page.locator('.bond-filter ::-p-text(查询)').click()
  await page.waitForSelector(`${BOARD} [aria-rowcount="${length}"]`)
  await filled(1)
  // Requests left over from the search would otherwise count towards the jump.
  await page.waitForNetworkIdle({ idleTime: 300 })
  const track = (await (await page.$(`${BOARD} .scroll-track`))!.boundingBox())!
  await page.hover(`${BOARD} .scroll-bar`)
  await page.mouse.down()
  // The bar is already held here, so grabbing it is in neither the page count nor the time.
  await page.evaluate('search.pages = 0')

  const before = await taskTime()
  await page.mouse.move(track.x, track.y + track.height / 2)
  await page.mouse.up()
  // A third is enough, as the bar need not land exactly in the middle: of 20,000 bonds, any first
  // row from 6,667 on will do.
  await filled(length / 3)
  const cost = (await taskTime()) - before

  // Codes are given back with some delay.
  await page.waitForNetworkIdle({ idleTime: 3000 })
  const rows = await page.$$eval(`${BOARD} .grid-row`, (all) => all.length)
  // Leaves out held codes that start otherwise, which are not counted as bonds of this board.
  const bonds = Object.keys(held()).filter((key) => /^(01|1)/.test(key))
  mostUnseen = Math.max(mostUnseen, bonds.length - rows)
  mostPages = Math.max(mostPages, (await page.evaluate('search.pages')) as number)
  return cost
}

// A first run whose time is dropped, so that one-time work doesn't fall on the first round.
await costOfJump(2_000)
const [few, many]: [number[], number[]] = [[], []]
for (let round = 0; round < ROUNDS; round++) {
  // Both lengths take turns, so a slow spell of the machine touches both medians.
  few.push(await costOfJump(2_000))
  many.push(await costOfJump(20_000))
}
const remark = `${median(many).toFixed(0)} ms, ${mostPages} pages at most, ${mostUnseen} codes out of sight`
report('a jump into 20,000 bonds beside 2,000', median(many) / median(few), 1.2, remark)
// Ends with the code that `stop` gives, or 0 if it gives none.
process.exit((await terminal.stop()) ?? 0)
