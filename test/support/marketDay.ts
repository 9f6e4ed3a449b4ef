import type { Page } from 'puppeteer-core'

/** Where `vitest.config.ts` places the tests' market; one that is told nothing keeps the real time. */
const [, ...day] =
  /--date (\d{4})(\d\d)(\d\d)/.exec(process.env.DEVUZUD_BACKEND_DEFAULTS ?? '') ?? []

/** Runs in the page. */
function moveClock(by: number) {
  const now = () => RealDate.now() + by
  const RealDate = Date
  window.Date = new Proxy(RealDate, {
    construct: (date, given, own) =>
      Reflect.construct(date, given.length ? given : [now()], own) as Date,
    get: (date, key) => (key === 'now' ? now : (Reflect.get(date, key) as unknown)),
  })
}

/** Many views count back from today: a month later, their last month would hold nothing of the tests' market. */
export async function liveOnMarketDay(page: Page) {
  if (!day.length) return
  const by = Date.parse(`${day.join('-')}T10:30+08:00`) - Date.now()
  await page.evaluateOnNewDocument(moveClock, by)
  await page.evaluate(moveClock, by)
}
