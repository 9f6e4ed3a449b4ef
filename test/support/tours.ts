import type { Page } from 'puppeteer-core'

/** A new user with the editors is shown a tour first, which covers the window. */
export async function skipTours(main: Page) {
  await main.locator('.el-tour__closebtn').click()
  await main.waitForSelector('.tour-mask', { hidden: true })
}
