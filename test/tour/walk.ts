import type { Pinia } from 'pinia'
import type { Page } from 'puppeteer-core'
import type { App } from 'vue'
import type { Terminal } from '../support/terminal'
import { share, type Stop } from './stop'

/** A Friday. */
const TRADING_MORNING = '20261225103000'

const QUOTE_PAGE = '10100'

export const tabOf = (code: string) => `[role=tabpanel][data-code="${code}"]`

/** Puts the share wherever a view looks for the security that it is opened for. */
export const makeCurrent = (page: Page) =>
  page.evaluate((stock) => {
    const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
    const { state } = app.config.globalProperties.$pinia as Pinia
    const chosen = {
      common: { stockCodeKey: stock },
      quotes: {
        multipleSharesData: { marketData: { items: [stock] }, quoteBoardSelectedStock: stock },
      },
      shortcutKey: {
        priceDistrubutionStock: stock,
        tickDetailStock: stock,
        historyDealRecord: { stock, period: 6 },
        quoteMulticycleStock: stock,
      },
    }
    for (const [store, fields] of Object.entries(chosen)) Object.assign(state.value[store]!, fields)
  }, share)

/** Signs in on a trading morning, and answers how to go from view to view. The measurements walk so too. */
export async function startWalk(terminal: Terminal) {
  await terminal.control('clock', { time: TRADING_MORNING, speed: '1' })
  const page = await terminal.signIn()
  await page.setViewport({ width: 1366, height: 728 })

  /** The driver's handle of an element would keep the whole view in memory after it has been closed. */
  const show = async (code: string) => (await terminal.openView(code)).dispose()

  async function open(code: string, { fill }: Stop = {}) {
    await makeCurrent(page)
    await show(code)
    await fill?.({ terminal, page, view: tabOf(code) })
  }

  /** A page of the web in front of all views: it subscribes nothing. */
  async function hideViews() {
    await page.evaluate(async () => {
      const { mainSite } = await zuf.api.user.getNetwork()
      const url = `http://127.0.0.1:${mainSite['@Port']}/`
      await zuf.api.platform.publish('vyr/main/tab/create', { url, isThird: true })
    })
    await page.waitForSelector('[role=tabpanel] zuf-webview', { visible: true })
  }

  async function leave(code: string) {
    const view = tabOf(code)
    const tab = await page.$(view)
    if (tab) {
      // A view that is asked for while it is in front might be closed first and then opened anew.
      if (!(await tab.isVisible())) await show(code)
      await tab.dispose()
      await page.evaluate(() =>
        zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }),
      )
      await page.waitForFunction((selector) => !document.querySelector(selector), {}, view)
    }
    await hideViews()
  }

  await page.waitForSelector('[role=tabpanel]', { visible: true })
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length)
  // A store is made when it is first used: the way to the quote page uses all that hold a security.
  await page.evaluate(
    (code, currentStock) =>
      zuf.api.platform.publish('vyr/main/tab/create', { code, params: { currentStock } }),
    QUOTE_PAGE,
    share,
  )
  await (await page.waitForSelector(`${tabOf(QUOTE_PAGE)} canvas`))!.dispose()
  // The page asks for its tab under the security's name, which would open it again once it is closed.
  await page.waitForSelector(`header [role=tab]::-p-text(行情-${share.prod_name})`)
  await leave(QUOTE_PAGE)
  return { page, open, hideViews, leave }
}
