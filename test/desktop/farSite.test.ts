import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest'
import { files, pathOf } from '@/backend/files/catalog'
import { inDialog } from '../support/hands'
import { startFarSite } from '../support/farSite'
import { startTerminal, type Terminal } from '../support/terminal'

type Site = Awaited<ReturnType<typeof startFarSite>>

let site: Site
let terminal: Terminal
const start = async (options: Parameters<typeof startFarSite>[0]) => {
  site = await startFarSite({ securities: 600, ...options })
  terminal = await startTerminal(site)
}
const stop = async () => {
  await terminal.stop()
  await site.close()
}

describe('servers that are far away', () => {
  beforeAll(() => start({ roundTrip: 100 }))
  afterAll(stop)

  it('show live prices, and keep a watch list', async () => {
    const page = await terminal.signIn()
    const board = await terminal.openView('10300')
    const text = () => board.evaluate((view) => view.textContent)
    await expect.poll(text).toMatch(/\d\.\d\d/)

    await page.keyboard.type('600519')
    await page.waitForSelector('.keyboard-wizard ::-p-text(600519.SH)')
    await page.keyboard.press('Enter')
    const title = await page.waitForSelector('.quote-page .stock-title', { visible: true })
    await terminal.control('price', { code: '600519.XSHG', price: '1234.56' })
    await expect
      .poll(() => page.$eval('.quote-page', (view) => view.textContent))
      .toContain('1234.56')
    expect(await title!.evaluate((shown) => shown.textContent)).toContain('贵州茅台')

    await page.keyboard.press('F7')
    await page.locator('.watch-lists button::-p-text(新建)').click()
    await page.waitForSelector('#group-name:focus')
    await page.keyboard.type('远方')
    await page.keyboard.press('Enter')
    await expect
      .poll(async () => JSON.stringify(await terminal.control('log', { path: '/userrecords' })))
      .toContain('远方')
  })

  it('hand over a file', async () => {
    const page = await terminal.page('index')
    terminal.answerDialogs(join(terminal.home, 'Downloads'))
    const url = `https://terminal.example${pathOf(files.shares)}`
    await page.evaluate((address) => zuf.api.net.download({ url: address }), url)
    const box = inDialog(page, '下载文件')
    await page.waitForFunction(() => /可用空间：\d/.test(document.body.innerText))
    await page.locator(`${box.dialog} [type="submit"]`).click()
    await expect
      .poll(() => readFileSync(join(terminal.home, 'Downloads', files.shares.name), 'utf8'))
      .toContain('600519')
  })

  it('answer for their own pages', async () => {
    const page = await terminal.page('index')
    const question = { configCode: 'NotShowDisclaimer', productCode: 'VAZE_VU' }
    const answer = await page.evaluate((asked) => zuf.api.user.getConfigInfo(asked), question)
    expect(answer.data).toContain('"terminal.example"')
  })

  it('are asked over few connections', () => expect(site.connections()).toBeLessThan(60))
})

describe('servers without a name', () => {
  afterEach(stop)

  it.each(['203.0.113.7', '2001:db8::7'])('let users in at %s', async (host) => {
    await start({ host })
    await terminal.signIn()
  })
})
