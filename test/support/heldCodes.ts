import type { Page } from 'puppeteer-core'

/** Counts, for each code, how often a page has subscribed it without giving it back. */
export async function watchHeldCodes(page: Page) {
  const held = new Map<string, number>()
  const asked = new Set<string>()
  const session = await page.createCDPSession()
  await session.send('Network.enable')
  session.on('Network.webSocketFrameSent', ({ response }) => {
    if (!response.payloadData.startsWith('{')) return
    const { req } = JSON.parse(response.payloadData) as {
      req?: { body?: { sub_type?: 1 | 2; prod_grp?: { data: string[][] } } }
    }
    const { sub_type, prod_grp } = req?.body ?? {}
    for (const [market, code] of prod_grp?.data ?? []) {
      const key = `${code}.${market}`
      if (sub_type === 1) asked.add(key)
      const count = (held.get(key) ?? 0) + (sub_type === 1 ? 1 : -1)
      if (count) held.set(key, count)
      else held.delete(key)
    }
  })
  return {
    held: () => Object.fromEntries(held),
    /** All codes that it has subscribed since. */
    asked,
    stop: () => session.detach(),
  }
}
