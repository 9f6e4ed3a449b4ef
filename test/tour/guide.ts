import { vi } from 'vitest'
import { watchHeldCodes } from '../support/heldCodes'
import { PATIENCE, type Terminal } from '../support/terminal'
import { watchErrors } from './errors'
import { inspect } from './inspect'
import type { Stop } from './stop'
import { startWalk, tabOf } from './walk'

/** Panels ask one after another: the list, its selection, the chart of that. */
const BETWEEN_REQUESTS = 300

function failFor(what: string, faults: string[]) {
  if (faults.length) throw new Error([what, ...faults].join('\n'))
}

/** Takes all boards of a view to their tab at one index together, and answers the names of those. It runs in the page. */
function clickBoardTabs(view: Element, index: number) {
  const strips = view.querySelectorAll('.titled-panel:has([role=table]) > [role=tablist]')
  return [...strips].flatMap((strip) => {
    const tab = strip.querySelectorAll<HTMLElement>('[role=tab]')[index]
    if (!tab?.checkVisibility()) return []
    tab.click()
    return tab.textContent!.trim()
  })
}

/** Signs in, and answers how to visit a view. */
export async function startTour(terminal: Terminal) {
  const page = await terminal.page('index')
  const takeErrors = watchErrors(terminal, page)
  const { held } = await watchHeldCodes(page)
  const { open, hideViews, leave } = await startWalk(terminal)
  const requestsEnded = () => page.waitForNetworkIdle({ idleTime: BETWEEN_REQUESTS })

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

    await open(code, { fill })
    await expectNone('lacks figures', faultsAtRest)
    const { figures } = await look()

    await hideViews()
    await expectNone('holds codes while it is hidden', stillHeld)

    await terminal.openView(code)
    await expectNone('lacks figures on return', async () => {
      const faults = await faultsAtRest()
      return (await look()).figures < figures ? [...faults, 'a table or a chart is gone'] : faults
    })

    for (let index = 1; ; index++) {
      const tabs = await page.$eval(view, clickBoardTabs, index)
      if (!tabs.length) break
      await expectNone(`lacks figures under ${tabs.join(', ')}`, faultsAtRest)
    }

    await leave(code)
    await expectNone('holds codes after it was closed', stillHeld)
    failFor(`${code} has errors`, await takeErrors())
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
