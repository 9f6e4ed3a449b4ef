/*
 * Downloads files from a back end of its own through the terminal's download manager and compares
 * what lands on the disk. A download is offered by a page, confirmed in a dialog and then followed
 * through a string of letters, one per row, that `states` reads from the list. Troubles set on the
 * file path hold, cut or refuse transfers at a chosen moment. The rows left by one test count in
 * the next unless the list is cleared.
 */
import { createHash } from 'node:crypto'
import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend } from '@/backend'
import { files, pathOf } from '@/backend/files/catalog'
import type { DownloadRequest } from '@/contract/services/net'
import { guestOf, inDialog } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

// The back end's files must stay at their addresses while the terminal starts anew.
const backend = await startBackend({ securities: 600 })
const large = backend.url + pathOf(files.deals)

let terminal: Terminal
let main: Page

/**
 * On the first call `terminal` is still undefined and so is the home; later calls reuse the home,
 * and with it the unfinished downloads. The answer to dialogs is set anew for each terminal.
 */
async function start() {
  terminal = await startTerminal({ home: terminal?.home, backend })
  main = await terminal.signIn()
  await main.waitForSelector('[data-code]')
  terminal.answerDialogs(join(terminal.home, 'Downloads'))
}

const pathTo = (name: string) => join(terminal.home, 'Downloads', name)
const checksum = (content: Buffer) => createHash('sha256').update(content).digest('hex')

async function confirm() {
  const box = inDialog(main, '下载文件')
  // Waits until the free space is shown with a figure, so the form is not submitted before that
  // answer is there.
  await main.waitForFunction(() => /可用空间：\d/.test(document.body.innerText))
  // Unticks the option only if it is set, since a tick too many would have the finished file
  // opened.
  if (await main.$(`${box.dialog} :checked`)) await box.tick('下载完成后自动打开')
  await main.locator(`${box.dialog} [type="submit"]`).click()
  await box.gone()
}

async function offer(request: DownloadRequest) {
  await main.evaluate((each) => zuf.api.net.download(each), request)
  await confirm()
}

/** A letter a row: Linking, Running, Paused, Failed, Done. */
const states = () =>
  expect.poll(
    () =>
      main.$$eval('[aria-label="下载管理器"] li', (rows) =>
        rows
          .map((row) => {
            // The first button names what can be done next, and that gives away the state: a row
            // that offers to pause is running. Linking is recognised by its text instead.
            const letters = { 暂停: 'R', 继续: 'P', 重试: 'F', 打开: 'D' }
            const action = row.querySelector('button')!.title as keyof typeof letters
            return row.textContent!.includes('正在连接资源') ? 'L' : letters[action]
          })
          .join(''),
      ),
    { timeout: 60_000 },
  )

const pressInRow = (row: number, label: string) =>
  main.locator(`[aria-label="下载管理器"] li:nth-child(${row}) [title="${label}"]`).click()

beforeAll(start)
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

it('runs five files at a time, and completes them through a pause, a cut and a restart', async () => {
  const whole = await fetch(large)
  // Reading the body starts here but is awaited only after the terminal has stopped.
  const expected = whole.arrayBuffer().then(Buffer.from)
  // However slow this run is, none is done before it was seen running.
  await terminal.control('trouble', { path: '/files/', kind: 'halted', times: '5' })
  // Six offers of one name get names of their own up to "成交 (5).csv", and the leading `../` must
  // not lead out of the folder. The sixth row stays at L because five are running.
  for (let count = 0; count < 6; count++) await offer({ url: large, filename: '../成交.csv' })
  await states().toBe('RRRRRL')
  await terminal.control('trouble', { path: '/files/', kind: 'cut', times: '1' })
  // Pausing the fifth frees a place for the sixth, which then meets the single cut and fails,
  // hence R or F.
  await pressInRow(5, '暂停')
  await states().toMatch(/^RRRRP[RF]$/)
  await terminal.picture('downloads', main)
  await states().toMatch(/PF$/)
  await pressInRow(6, '重试')
  await states().toMatch(/P[RD]$/)

  await terminal.stop()
  const content = await expected
  // Proves that the restart finds the sixth file incomplete, so that there is something left to
  // fetch.
  expect(statSync(pathTo('成交 (5).csv')).size).toBeLessThan(content.length)
  await start()
  await main.locator('[aria-label="下载管理"]').click()
  await states().toMatch(/P[RD]$/)
  // The fifth is resumed while the server answers once without ranges. The checksums below would
  // differ if the whole file were appended to the part already there.
  await terminal.control('trouble', { path: '/files/', kind: 'noRange', times: '1' })
  await pressInRow(5, '继续')
  await states().toBe('DDDDDD')

  const names = await main.$$eval('li .texts > [title]', (all) => all.map((one) => one.textContent))
  expect(new Set(names).size).toBe(6)
  for (const name of names) expect(checksum(readFileSync(pathTo(name)))).toBe(checksum(content))
})

it('signs for its own servers alone, also when the token has run out, and takes no error page for a file', async () => {
  await inDialog(main, '下载管理器').press('清空列表')
  const signed = pathOf(files.shares)
  await terminal.control('expire')
  // The token has just expired, yet this one has to end as D, and its rows must be those of the
  // market sent in `postData`.
  await offer({ url: backend.url + signed, method: 'POST', postData: { market: 'XSHE' } })
  // The same server under a name that the server list does not know.
  await offer({ url: `http://localhost:${backend.port}${signed}`, filename: 'foreign.pdf' })
  await offer({ url: `${backend.url}/files/open/missing.xlsx` })
  await terminal.control('trouble', { path: '/files/', kind: 'fail', times: '1' })
  await offer({ url: large })
  // In order: the signed file, the unknown host, the missing file and the failing server.
  await states().toBe('DFFF')
  expect(readFileSync(pathTo(files.shares.name), 'utf8')).toContain('000001,XSHE,')
  await terminal.picture('downloads-ended', main)
})

it('takes the file that an embedded page offers, and tells of a picture that cannot be saved', async () => {
  await inDialog(main, '下载管理器').pressIcon('最小化')
  await main.evaluate(() => zuf.api.platform.executeFunctionByCode('HQ00010606'))
  await (await guestOf(main, '/page/10606')).locator(`::-p-text(${files.guide.name})`).click()
  await inDialog(main, '下载文件').seen(files.guide.name)
  await terminal.picture('downloads-offer', main)
  await confirm()
  await states().toBe('DFFFD')

  // The folder does not exist, so writing the picture must fail and be reported.
  terminal.answerDialogs(pathTo('missing/folder/chart.png'))
  await main.evaluate(() => zuf.api.net.download({ base64: 'data:image/png;base64,AAAA' }))
  await inDialog(main, '提示').seen('目标文件保存失败！')
})
