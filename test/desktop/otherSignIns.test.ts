import type { Page } from 'puppeteer-core'
import { afterEach, beforeEach, expect, it } from 'vitest'
import type { LoginResult } from '@/contract/account'
import { inDialog } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page

const goTo = (route: string) => page.evaluate((hash) => void (location.hash = hash), route)

/** Loads a new document, as a host does. */
const load = (route: string) =>
  Promise.all([
    page.waitForNavigation(),
    page.evaluate((hash) => location.assign(`?${hash.slice(1)}#${hash}`), route),
  ])

beforeEach(async () => {
  terminal = await startTerminal()
  page = await terminal.page('index')
  await page.waitForSelector('[type="submit"]:enabled')
})
afterEach(() => terminal.stop())

it('signs in by a ticket, once', async () => {
  const { route } = await terminal.control<{ route: string }>('sso', { loginName: '13800000003' })
  await goTo(route)
  await page.waitForFunction(() =>
    /\d\.\d\d/.test(document.querySelector('.entry')?.textContent ?? ''),
  )
  await page.waitForFunction(() => location.hash === '#/main' && outerWidth > 800)

  await goTo(route)
  await inDialog(page, '提示').seen('您尚未开通Devuzud终端账号权限，请联系机构服务部021-55550123')
})

it('says so when the account service does not answer a ticket', async () => {
  await goTo('/sso?ReqBody=a')
  await page.waitForSelector('[aria-label="加载中"]')
  await goTo('/')
  await page.evaluate(() => {
    zuf.api.user.ssoLogin = () => Promise.reject(new Error('no way there'))
  })
  await page.waitForSelector('[type="submit"]')
  await goTo('/sso?ReqBody=a&Key=b')
  await inDialog(page, '提示').seen('连接服务器失败，请检查网络')
})

interface AddInPage {
  told: { loginStatus?: string; data?: LoginResult; prod_code?: string }[]
  subscribeRealtimeData(securities: object[], signIn?: LoginResult): Promise<void>
}
declare const host: AddInPage

it('hands the add-in a sign-in, then the quotes of its last list alone', async () => {
  await page.evaluateOnNewDocument(() => {
    const told: unknown[] = []
    const webview = { postMessage: (message: unknown) => told.push(message) }
    Object.assign(window, { told, host: window, chrome: { webview } })
  })
  await load('/excelLogin')
  await page.locator('[placeholder="请输入手机号/邮箱"]').fill('13800000001')
  await page.locator('[placeholder="请输入密码"]').fill('Terminal-2026')
  expect(await terminal.text(page)).not.toContain('自动登录')
  await page.locator('[type="submit"]:enabled').click()
  const message = await (await page.waitForFunction(() => host.told[0])).jsonValue()
  expect(message).toMatchObject({ loginStatus: 'logged_in', app: 'excel' })

  await load('/excelSocket')
  await page.waitForFunction(() => !!host.subscribeRealtimeData)
  const subscribe = (...codes: string[]) =>
    page.evaluate(
      (all, signIn) =>
        Promise.all(
          all.map((ProdCode) =>
            host.subscribeRealtimeData([{ ProdCode, MarketCode: 'XSHG' }], signIn),
          ),
        ),
      codes,
      message!.data,
    )
  const codesUpToThirdOf = async (first: string) => {
    const found = await page.waitForFunction(
      (code) => {
        const codes = host.told.map(({ prod_code }) => prod_code)
        return codes.filter((each) => each === code).length > 2 && codes
      },
      {},
      first,
    )
    return (await found.jsonValue()) as string[]
  }

  await subscribe('600000', '600519')
  expect(new Set(await codesUpToThirdOf('600519'))).toEqual(new Set(['600519']))
  await subscribe('000001')
  const codes = await codesUpToThirdOf('000001')
  expect(codes.slice(codes.indexOf('000001'))).not.toContain('600519')
})
