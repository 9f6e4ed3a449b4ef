// From "选择文件" to the report of an import into an empty group: 1,000 rows beside 100.
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { utils, write } from '@e965/xlsx'
import { startTerminal } from '@/test/support/terminal'
import { median } from '../ratios'

const ROUNDS = 7
const terminal = await startTerminal()
await terminal.control('clock', { time: '20261225103000', speed: '0' })
const page = await terminal.signIn()
await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)
const codes = await page.evaluate(() =>
  zuf.api.fin.cache.getProductList(['XSHE']).map(({ prod_code }) => prod_code),
)
const press = (caption: string) => page.locator(`.watch-lists button::-p-text(${caption})`).click()
await page.keyboard.press('F7')

let groups = 0

async function timeOf(count: number) {
  const rows = [['证券代码'], ...codes.slice(0, count).map((code) => [code, '', 'XSHE'])]
  const file = join(terminal.home, 'import.xlsx')
  writeFileSync(file, write(utils.book_new(utils.aoa_to_sheet(rows)), { type: 'buffer' }))
  terminal.answerDialogs(file)
  await press('新建')
  await page.waitForSelector('#group-name:focus')
  await page.keyboard.type(`g${++groups}\n`)
  await page.locator(`[aria-label=我的板块] li::-p-text(g${groups})`).click()
  await press('导入')
  const button = await page.waitForSelector('button::-p-text(选择文件)')
  const begun = await button!.evaluate((shown) => (shown.click(), performance.now()))
  const ended = await page.waitForFunction(
    () => document.body.textContent!.includes('0只导入失败') && performance.now(),
    { polling: 'raf' },
  )
  await page.keyboard.press('Enter')
  await page.waitForFunction(() => !document.body.textContent!.includes('只导入失败'))
  await page.locator('[aria-label=导入成份股] [title=关闭]').click()
  return ((await ended.jsonValue()) as number) - begun
}

// The first one loads the library.
await timeOf(100)
const [few, many]: [number[], number[]] = [[], []]
for (let round = 0; round < ROUNDS; round++) {
  few.push(await timeOf(100))
  many.push(await timeOf(1000))
}
const ratio = (median(many) / median(few)).toFixed(2)
console.log(
  `100 rows ${median(few).toFixed(0)} ms, 1,000 rows ${median(many).toFixed(0)} ms: ${ratio}`,
)
await terminal.stop()
process.exit()
