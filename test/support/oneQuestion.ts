import { ElementHandle } from 'puppeteer-core'

type Ask = (selector: string, read: unknown, ...given: unknown[]) => Promise<unknown>

/**
 * The driver finds elements by some questions and reads them by another, between which a page with a moving market may
 * have drawn them anew. This does both at once.
 */
function inOneQuestion(asks: unknown, find: string): Ask {
  return function (this: ElementHandle, selector, read, ...given) {
    // What only the driver can find.
    if (selector.includes('::-p-')) return (asks as Ask).call(this, selector, read, ...given)
    const body = `
      const found = ${find}
      if (!found) throw new Error('Nothing fits ' + selector)
      return (${String(read)})(found, ...given)`
    const question = new Function('within', 'selector', '...given', body)
    return this.evaluate(question as never, selector, ...given)
  }
}

const { prototype } = ElementHandle
Object.assign(prototype, {
  $eval: inOneQuestion(prototype.$eval, 'within.querySelector(selector)'),
  $$eval: inOneQuestion(prototype.$$eval, '[...within.querySelectorAll(selector)]'),
})
