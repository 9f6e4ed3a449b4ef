import type { JSHandle, Page } from 'puppeteer-core'
import { inspect } from '@/test/tour/inspect'
import { makeCurrent, tabOf } from '@/test/tour/walk'

/** The board lists nothing until it is given a sector: all A shares. */
const params: Record<string, { functionParam: string }> = { 10200: { functionParam: '1101001' } }

const PATIENCE = 10_000

/**
 * Opens a view, and answers the milliseconds until a frame has a table or list with a number in it, or a drawn chart. The page
 * takes the time itself, because a question from outside takes as long as a quick view.
 */
export async function timeToFirstFigures(page: Page, code: string) {
  await makeCurrent(page)
  const inspection = (await page.evaluateHandle(`(${inspect})`)) as JSHandle<typeof inspect>
  return page.evaluate(
    async (tab, selector, look, patience) => {
      const begun = performance.now()
      void zuf.api.platform.publish('vyr/main/tab/create', tab)
      for (;;) {
        await new Promise(requestAnimationFrame)
        const time = performance.now() - begun
        const view = document.querySelector(selector)
        if (time > patience || (view && look(view, []).filled)) return time
      }
    },
    { code, params: params[code] },
    tabOf(code),
    inspection,
    PATIENCE,
  )
}
