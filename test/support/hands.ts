import type { Frame, Page } from 'puppeteer-core'

/** What a user does in a dialog, and sees there. */
export function inDialog(page: Page, title: string) {
  const dialog = `[role="dialog"][aria-label="${title}"]`
  const withText = (selector: string, text: string) =>
    page.locator(
      `${dialog} ${selector} ::-p-text(${text}), ${dialog} ${selector}::-p-text(${text})`,
    )
  return {
    dialog,
    press: (caption: string) => withText('button', caption).click(),
    pressIcon: (label: string) => page.locator(`${dialog} button[aria-label="${label}"]`).click(),
    tick: (label: string) => withText('label', label).click(),
    fill: (label: string, text: string) =>
      page.locator(`${dialog} input[aria-label="${label}"]`).fill(text),
    seen: (text: string) => page.waitForSelector(`${dialog} ::-p-text(${text})`, { visible: true }),
    gone: () => page.waitForSelector(dialog, { hidden: true }),
  }
}

/**
 * The embedded page whose address holds a text. Have the window's own page before it is opened: a driver that comes to a
 * window while a page comes up in it never gets hold of that page.
 */
export const guestOf = (page: Page, part: string) =>
  page.waitForFrame((frame) => !frame.detached && frame.url().includes(part))

/** Keys go to a page that was clicked only once the engine has told the one around it. */
export async function keyboardIn(frame: Frame) {
  const element = await frame.frameElement()
  await frame
    .parentFrame()!
    .waitForFunction((shown) => shown!.ownerDocument.activeElement === shown, {}, element)
}

/** Keeps what is written on canvases, in the page's `written`. */
export function watchWriting() {
  const { prototype } = CanvasRenderingContext2D
  const texts = new Set<string>()
  prototype.fillText = new Proxy(prototype.fillText, {
    apply: (write, pen, given: [string]) => Reflect.apply(write, pen, texts.add(given[0]) && given),
  })
  Object.assign(window, { written: texts })
}

/** Waits until a page has drawn what it knows by now. */
export const drawn = (page: Page) =>
  page.evaluate(
    () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
  )
