import type { Pinia } from 'pinia'
import type { Page } from 'puppeteer-core'
import type { App } from 'vue'
import { vi } from 'vitest'
import { watchHeldCodes } from '../support/heldCodes'
import type { Terminal } from '../support/terminal'
import { watchErrors } from './errors'
import { inspect } from './inspect'
import { share, type Stop } from './stop'

/** A Friday. */
const TRADING_MORNING = '20261225103000'

/** Panels ask one after another: the list, its selection, the chart of that. */
const BETWEEN_REQUESTS = 300

const QUOTE_PAGE = '10100'

const PATIENCE = 20_000

const tabOf = (code: string) => `[role=tabpanel][data-code="${code}"]`

function failFor(what: string, faults: string[]) {
  if (faults.length) throw new Error([what, ...faults].join('\n'))
}

/** Puts the share wherever a view looks for the security that it is opened for. */
const makeCurrent = (page: Page) =>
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

/** Takes all boards of a view to their tab at one place together, and answers the names of those. It runs in the page. */
function clickBoardTabs(view: Element, place: number) {
  const strips = view.querySelectorAll('.titled-panel:has([role=table]) > [role=tablist]')
  return [...strips].flatMap((strip) => {
    const tab = strip.querySelectorAll<HTMLElement>('[role=tab]')[place]
    if (!tab?.checkVisibility()) return []
    tab.click()
    return tab.textContent!.trim()
  })
}

/** Signs in, and answers how to visit a view. */
export async function startTour(terminal: Terminal) {
  await terminal.control('clock', { time: TRADING_MORNING, speed: '1' })
  const page = await terminal.page('index')
  const takeErrors = watchErrors(terminal, page)
  const { held } = await watchHeldCodes(page)
  await terminal.signIn()
  await page.setViewport({ width: 1366, height: 728 })
  const requestsEnded = () => page.waitForNetworkIdle({ idleTime: BETWEEN_REQUESTS })

  /** A page of the web in front of all views: it subscribes nothing. */
  async function hideViews() {
    await page.evaluate(async () => {
      const { mainSite } = await zuf.api.user.getNetwork()
      const url = `http://127.0.0.1:${mainSite['@Port']}/`
      await zuf.api.platform.publish('vyr/main/tab/create', { url, isThird: true })
    })
    await page.waitForSelector('[role=tabpanel] zuf-webview', { visible: true })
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
  await page.waitForSelector(`${tabOf(QUOTE_PAGE)} canvas`)
  await leave(QUOTE_PAGE)
  await requestsEnded()
  failFor('The start has errors', await takeErrors())

  /** Fails with the first thing that is wrong with a view. */
  async function visit(code: string, { fill, mayBeEmpty = {} }: Stop, timeout: number) {
    const view = tabOf(code)
    const look = () => page.$eval(view, inspect, Object.keys(mayBeEmpty))
    const expectNone = (what: string, find: () => string[] | Promise<string[]>) =>
      vi.waitFor(async () => failFor(`${code} ${what}`, await find()), { timeout, interval: 100 })

    async function faultsAtRest() {
      const { faults } = await look()
      if (faults.length) return faults
      await requestsEnded()
      return (await look()).faults
    }

    const heldBefore = held()
    const stillHeld = () => Object.keys(held()).filter((key) => !(key in heldBefore))

    await makeCurrent(page)
    await terminal.openView(code)
    await fill?.({ terminal, page, view })
    await expectNone('lacks figures', faultsAtRest)
    const { figures } = await look()

    await hideViews()
    await expectNone('holds codes while it is hidden', stillHeld)

    await terminal.openView(code)
    await expectNone('lacks figures on return', async () => {
      const faults = await faultsAtRest()
      return (await look()).figures < figures ? [...faults, 'a table or a chart is gone'] : faults
    })

    for (let place = 1; ; place++) {
      const tabs = await page.$eval(view, clickBoardTabs, place)
      if (!tabs.length) break
      await expectNone(`lacks figures under ${tabs.join(', ')}`, faultsAtRest)
    }

    await leave(code)
    await expectNone('holds codes after it was closed', stillHeld)
    failFor(`${code} has errors`, await takeErrors())
  }

  async function leave(code: string) {
    const view = tabOf(code)
    const tab = await page.$(view)
    if (tab) {
      // Asked for while it is in front, it might be closed first and then opened anew.
      if (!(await tab.isVisible())) await terminal.openView(code)
      await page.evaluate(() =>
        zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }),
      )
      await page.waitForFunction((selector) => !document.querySelector(selector), {}, view)
    }
    await hideViews()
  }

  /** A failure leaves a picture, and nothing that the next view could be blamed for. */
  return async (code: string, stop: Stop = {}, timeout = PATIENCE) => {
    try {
      await visit(code, stop, timeout)
    } catch (failure) {
      await terminal.picture(`tour ${code}`, page)
      await leave(code)
      for (const error of await takeErrors()) (failure as Error).message += `\n${error}`
      throw failure
    }
  }
}
