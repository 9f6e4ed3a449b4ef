import type { Page } from 'puppeteer-core'

export interface Request {
  /** 1 subscribes, 2 gives back. */
  type: 1 | 2
  /** "600000.XSHG" */
  codes: string[]
}

/** Hands over every request for snapshots that a page sends to a quote server. Answers how to stop. */
export async function watchRequests(page: Page, take: (request: Request) => void) {
  const session = await page.createCDPSession()
  await session.send('Network.enable')
  session.on('Network.webSocketFrameSent', ({ response }) => {
    if (!response.payloadData.startsWith('{')) return
    const { req } = JSON.parse(response.payloadData) as {
      req?: { body?: { sub_type: 1 | 2; prod_grp?: { data: string[][] } } }
    }
    if (!req?.body?.prod_grp) return
    const { sub_type: type, prod_grp } = req.body
    take({ type, codes: prod_grp.data.map(([market, code]) => `${code}.${market}`) })
  })
  return () => session.detach()
}

/** What a silent connection asks for, as a sign of life. */
const SIGN_OF_LIFE = '000001.XSHG'

/** Counts, for each code, how often a page has subscribed it without giving it back. */
export async function watchHeldCodes(page: Page) {
  const held = new Map<string, number>()
  const asked = new Set<string>()
  const stop = await watchRequests(page, ({ type, codes }) => {
    if (type === 1 && codes.length === 1 && codes[0] === SIGN_OF_LIFE) return
    for (const key of codes) {
      if (type === 1) asked.add(key)
      const count = (held.get(key) ?? 0) + (type === 1 ? 1 : -1)
      // What was subscribed before this watch is given back without a count.
      if (count > 0) held.set(key, count)
      else held.delete(key)
    }
  })
  return {
    held: () => Object.fromEntries(held),
    /** All codes that the page has subscribed since. */
    asked,
    stop,
  }
}
