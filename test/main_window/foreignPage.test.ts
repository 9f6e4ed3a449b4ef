import { existsSync, readdirSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Frame, Page } from 'puppeteer-core'
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest'
import { keyboardIn } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'
import { skipTours } from '../support/tours'

const OWN = 'http://dist.zuf.localhost'

const answers: Record<string, [status: number, headers: Record<string, string>]> = {
  '/to-own': [302, { Location: `${OWN}/gallery` }],
  '/script.sh': [200, { 'Content-Disposition': 'attachment' }],
  '/report.pdf': [200, { 'Content-Type': 'application/pdf' }],
  '/session': [200, { 'Set-Cookie': 'sid=1; Path=/' }],
}

/** A server that means harm. Its page is one large button. */
const requests: string[] = []
const posted: string[] = []
let isAway = false
const server = createServer((request, response) => {
  const path = request.url!.split('?')[0]!
  if (isAway) return void request.socket.destroy()
  requests.push(path)
  if (request.method === 'POST') posted.push(path)
  const [status, headers] = answers[path] ?? [200, { 'Content-Type': 'text/html' }]
  const page = `<title>Foreign</title><body style="margin: 0; height: 100vh">${request.headers.cookie ?? ''}`
  response.writeHead(status, headers).end(page)
})

let terminal: Terminal
let main: Page
let foreign: string
let listed: string
let count = 0

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  foreign = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  terminal = await startTerminal()
  main = await terminal.signIn({ loginName: '13800000002' })
  await main.waitForSelector('zuf-webview', { visible: true })
  await skipTours(main)
  const { mainSite } = await main.evaluate(() => zuf.api.user.getNetwork())
  listed = `http://127.0.0.1:${mainSite['@Port']}`
  await main.evaluate(async () => {
    const keys: string[] = []
    Object.assign(window, { keys })
    await zuf.api.platform.subscribe('wizard/keybord', (text) => {
      keys.push(JSON.parse(text).eventKeyboard.key)
    })
  })
})

afterAll(async () => {
  await terminal.stop()
  server.close()
})

// The window holds no more than thirty.
afterEach(() =>
  main.evaluate(async () => {
    const { platform } = zuf.api
    for (const { id, isThird } of (await platform.getAllTabsMeta()) ?? [])
      if (isThird) await platform.closeTabById(id)
  }),
)

const tabs = () =>
  main.$$eval('zuf-webview', (views) =>
    views.map(({ src }) => src.replace(/[?&]themeType=\w+/, '')),
  )
const tabsWith = async (text: string) => (await tabs()).filter((url) => url.includes(text))

function saved() {
  const folder = join(terminal.home, 'Downloads')
  return existsSync(folder) ? readdirSync(folder).sort() : []
}

async function show(address = `${foreign}/`): Promise<Frame> {
  const url = `${address}?page=${++count}&themeType=light`
  await main.evaluate((wanted) => zuf.api.platform.openPage({ url: wanted }), url)
  const frame = await main.waitForFrame((shown) => shown.url() === url)
  await frame.waitForFunction(() => document.readyState === 'complete')
  await expect
    .poll(() => main.$eval(`zuf-webview[src="${url}"]`, (view) => view.checkVisibility()))
    .toBe(true)
  return frame
}

/** A real click into the page that is shown; a frame takes clicks only once it has been drawn. */
async function click(frame: Frame, source = '') {
  await frame.evaluate(`{
    window.isPointed = false
    onmousemove = () => (isPointed = true)
    window.isClicked = false
    addEventListener('click', () => { isClicked = true; ${source} }, { once: true })
  }`)
  let x = 600
  await expect
    .poll(() => main.mouse.move(++x, 400).then(() => frame.evaluate('isPointed')))
    .toBe(true)
  await main.mouse.click(x, 400)
}

/** Reports keep their order: once the new title is there, all that the page asked for before has been judged. */
async function settle(frame: Frame) {
  const title = `settled ${++count}`
  const heard = await main.evaluateHandle(
    (wanted) => ({
      done: new Promise((resolve) =>
        addEventListener(
          'titlechange',
          (event) => (event as CustomEvent).detail.title === wanted && resolve(0),
          true,
        ),
      ),
    }),
    title,
  )
  await frame.evaluate(`document.title = '${title}'`)
  await heard.evaluate(({ done }) => done)
  // Tabs open one after the other.
  await show()
}

it('cannot take the place of the window, not even after a click', async () => {
  const frame = await show()
  await click(
    frame,
    `const page = URL.createObjectURL(new Blob(['<p>mine'], { type: 'text/html' }))
    window.refusals = [page, '${OWN}/gallery'].map((address) => {
      try { top.location = address } catch (error) { return error.name }
    })`,
  )
  await expect
    .poll(() => frame.evaluate('window.refusals'))
    .toEqual(['SecurityError', 'SecurityError'])
  expect(main.url()).toMatch(/#\/main$/)
})

it('finds nothing of the terminal, and cannot use the controls of the back end', async () => {
  const frame = await show()
  const names = `[window, document.body.appendChild(document.createElement('iframe')).contentWindow]
    .flatMap(Object.getOwnPropertyNames).filter((name) => /zuf|shell/i.test(name))`
  expect(await frame.evaluate(names)).toEqual([])
  const codes = `fetch('${listed}/control/codes').then((answer) => answer.json())`
  expect(await frame.evaluate(codes)).toMatchObject({ error_code: 403 })
})

it('opens no tab and saves no file without a click, and one for each click', async () => {
  const frame = await show()
  const flood = (name: string) => `for (let n = 0; n < 5; n++) open('/${name}' + n)`
  const save = (name: string) =>
    `Object.assign(document.createElement('a'), { href: '/script.sh', download: '${name}' }).click()`
  await frame.evaluate(`{
    dispatchEvent(new PointerEvent('pointerdown'))
    ${flood('unasked')}
    document.body.appendChild(document.createElement('iframe')).contentWindow.open('/unasked')
    ${save('unasked.sh')}
  }`)
  await expect.poll(() => requests).toContain('/script.sh')
  await settle(frame)
  expect(await tabsWith('unasked')).toEqual([])

  const second = await show()
  await click(second, flood('asked'))
  await settle(second)
  expect(await tabsWith('/asked')).toEqual([`${foreign}/asked0`])

  await click(await show(), save('asked.sh'))
  await expect.poll(saved).toEqual(['asked.sh'])
})

it('has no token filled in, not even into an address of our servers', async () => {
  for (const site of [foreign, listed]) {
    await click(await show(), `open('${site}/filled?t={$user.token}')`)
    await expect
      .poll(() => tabsWith(`${site}/filled`))
      .toEqual([`${site}/filled?t=%7B$user.token}`])
  }
})

it('gets none of our own pages into a tab', async () => {
  const asks = await show()
  await click(asks, `open('${OWN}/gallery')`)
  await settle(asks)
  expect(await tabsWith(OWN)).toEqual([])

  await click(await show(), `open('/to-own')`)
  await expect.poll(() => requests).toContain('/to-own')
  await (await show()).evaluate(`location.href = '${OWN}/gallery'`)
  await (await show()).evaluate(`location.href = '/to-own'`)
  await settle(await show())
  expect(main.frames().filter((frame) => frame.url().includes('/gallery'))).toEqual([])
})

it('hands real keys to the wizard and no made-up ones', async () => {
  const frame = await show()
  await frame.evaluate(`{
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }))
    Object.prototype.toJSON = function () {
      delete Object.prototype.toJSON
      return { type: 'key', eventKeyboard: { key: 'b' } }
    }
    open('/forged')
  }`)
  await click(frame)
  await keyboardIn(frame)
  await main.keyboard.press('Pause')
  await expect.poll(() => main.evaluate('keys')).toEqual(['Pause'])
  await main.evaluate('keys.length = 0')
})

it('keeps to itself what is typed into a field that an element hides, and no other key', async () => {
  const frame = await show()
  await click(
    frame,
    `document.body.innerHTML = '<x-sign-in></x-sign-in><p tabindex="0"></p><button id="other">'
    for (const host of document.querySelectorAll('x-sign-in, p')) {
      const field = document.createElement('input')
      host.attachShadow({ mode: 'closed' }).append(field)
      host.enter = () => field.focus()
    }`,
  )
  await keyboardIn(frame)
  for (const host of ['x-sign-in', 'p']) {
    await frame.evaluate(`document.querySelector('${host}').enter()`)
    await main.keyboard.type('secret')
  }
  await frame.evaluate('other.focus()')
  await main.keyboard.press('Pause')
  await expect.poll(() => main.evaluate('keys')).toEqual(['Pause'])
  await main.evaluate('keys.length = 0')
})

it.each([
  ['keeps all that is typed into an editor of its own', 'div tabindex="0"', []],
  ['hands on what is pressed after a click on a link', 'a href="#"', ['Pause', 'Pause']],
])('%s', async (_, element, passedOn) => {
  const frame = await show()
  const style = 'position: fixed; inset: 0'
  await frame.evaluate(`document.body.innerHTML = '<${element} style="${style}">'`)
  await click(frame)
  await keyboardIn(frame)
  await frame.evaluate(`pressed = 0; addEventListener('keyup', () => pressed++)`)
  for (const key of ['Pause', 'Pause'] as const) await main.keyboard.press(key)
  await expect.poll(() => frame.evaluate('pressed')).toBe(2)
  await settle(frame)
  expect(await main.evaluate('keys.splice(0)')).toEqual(passedOn)
})

it('gets the full screen only where it comes from a listed server', async () => {
  const frame = await show()
  await click(frame, 'document.body.requestFullscreen().catch(({ name }) => (refusal = name))')
  await expect.poll(() => frame.evaluate('window.refusal')).toBe('TypeError')
  const own = main.frames().find((shown) => shown.url().startsWith(`${listed}/web/`))!
  expect(await own.evaluate('document.fullscreenEnabled')).toBe(true)
})

it.each([
  ['a base target', '<base target="_blank"><a href="/by-base" id="it">', '/by-base'],
  ['a named target', '<a href="/by-name" target="news" id="it">', '/by-name'],
  [
    'a form',
    '<form action="/by-form" target="_blank"><input name="q" value="1"><button id="it">',
    '/by-form?q=1',
  ],
])('opens a tab for %s', async (_, html, path) => {
  await click(await show(), `document.body.innerHTML = '${html}'; setTimeout(() => it.click())`)
  await expect.poll(() => tabsWith(path)).toEqual([foreign + path])
})

it.each([
  ['click', 'ctrlKey'],
  ['click', 'shiftKey'],
  ['auxclick', 'button'],
])('opens a tab for a %s with its %s on any link', async (type, member) => {
  const path = `/by-${type}-${member}`
  const press = `new MouseEvent('${type}', { ${member}: 1, bubbles: true, cancelable: true })`
  const html = `<a href="${path}" id="it">`
  await click(
    await show(),
    `document.body.innerHTML = '${html}'; setTimeout(() => it.dispatchEvent(${press}))`,
  )
  await expect.poll(() => tabsWith(path)).toEqual([foreign + path])
})

it('opens a tab for a click in a frame of yet another site', async () => {
  const inner = `${foreign.replace('127.0.0.1', 'localhost')}/inner`
  const style = 'position: fixed; inset: 0; width: 100%; height: 100%'
  await (
    await show()
  ).evaluate(`document.body.innerHTML = '<iframe src="${inner}" style="${style}">'`)
  await click(await main.waitForFrame(inner), `open('/from-inner')`)
  await expect.poll(() => tabsWith('/from-inner')).toHaveLength(1)
})

it('shows a page that the guest has made itself', async () => {
  await click(
    await show(),
    `open(URL.createObjectURL(new Blob(['<p>made here'], { type: 'text/html' })))`,
  )
  await expect.poll(() => tabsWith('blob:')).toHaveLength(1)
  const made = await main.waitForFrame((frame) => frame.url().startsWith('blob:'))
  await expect
    .poll(() => made.evaluate('[document.body.innerText, typeof zuf]'))
    .toEqual(['made here', 'undefined'])
})

it('leaves our own pages their way into a tab, and from there to the terminal', async () => {
  const frame = await show(`${OWN}/policy`)
  expect(await frame.evaluate('parent.zuf.id')).toBe(1)
  await frame.evaluate(`void open('${foreign}/from-own')`)
  await expect.poll(() => tabsWith('/from-own')).toHaveLength(1)
})

it('saves a PDF, which no tab can show', async () => {
  const page = await show()
  await click(page, `location = '/report.pdf'`)
  await expect.poll(saved).toContain('report.pdf')
  // The page is still there.
  await click(page, `open('/report.pdf')`)
  await expect.poll(saved).toContain('report (1).pdf')
  await main.waitForSelector('::-p-text(将保存到下载文件夹)', { visible: true })

  const pdfs = () => saved().filter((name) => name.endsWith('.pdf'))
  await click(
    await show(),
    `open(URL.createObjectURL(new Blob(['%PDF-1.4'], { type: 'application/pdf' })))`,
  )
  await expect.poll(pdfs).toHaveLength(3)
  expect(await tabsWith('blob:')).toEqual([])
})

it('keeps what a script posts to a new window', async () => {
  const form = '<form id="it" method="post" action="/posted" target="_blank"></form>'
  await click(await show(), `document.body.innerHTML = '${form}'; it.submit()`)
  await expect.poll(() => posted).toEqual(['/posted'])
})

it('sends a form to where it belongs, though Shift is held', async () => {
  const form = '<form method="post" action="/posted-here"><button id="it"></form>'
  const press = `new MouseEvent('click', { shiftKey: true, bubbles: true, cancelable: true })`
  await click(
    await show(),
    `document.body.innerHTML = '${form}'; setTimeout(() => it.dispatchEvent(${press}))`,
  )
  await expect.poll(() => posted).toContain('/posted-here')
  expect(await tabsWith('/posted-here')).toEqual([])
})

it('does not end the terminal by asking before it is left', async () => {
  main.once('dialog', (dialog) => void dialog.accept().catch(() => undefined))
  await click(
    await show(),
    `onbeforeunload = (event) => event.preventDefault(); location.href = '/left'`,
  )
  await main.waitForFrame(`${foreign}/left`)
  // A closing window would be gone before the next page has come and answered.
  await settle(await show())
  expect(terminal.process.exitCode).toBeNull()
})

it('says in our own words that nobody answers, tries again, and leads back to the pages before', async () => {
  const away = `${foreign}/away`
  const isShown = (url: string) => main.waitForFrame((frame) => frame.url() === url)
  async function lose(frame: Frame, url: string) {
    isAway = true
    await frame.evaluate(`void setTimeout(() => (location = '${url}'))`)
    await main.waitForSelector('::-p-text(网页未能加载)', { visible: true })
    isAway = false
  }
  const frame = await show()
  const first = frame.url()
  await lose(frame, away)
  await main.locator('button::-p-text(重试)').click()
  await lose(await isShown(away), `${away}?next`)
  for (const before of [away, first]) {
    await main.locator('header [title="返回"]').click()
    await isShown(before)
  }
})

it('leads back to the page before, also once it was loaded again in the present skin', async () => {
  const frame = await show()
  const start = frame.url()
  await frame.evaluate(`void setTimeout(() => (location = '/next?theme=other'))`)
  await main.waitForFrame(`${foreign}/next?theme=other`)
  await main.locator('header [title="刷新页面"]').click()
  await main.waitForFrame((each) => each.url().includes('/next?themeType='))
  await main.locator('header [title="返回"]').click()
  await main.waitForFrame(start)
})

it('goes back by a button of its own, also when another tab has moved since', async () => {
  const [first, second] = [await show(), await show()]
  const start = first.url()
  for (const frame of [first, second]) {
    await frame.evaluate(`void (location.search = 'moved')`)
    await expect.poll(() => frame.url()).toContain('moved')
  }
  await expect.poll(() => first.evaluate('document.readyState')).toBe('complete')
  await first.evaluate('history.back()')
  await expect.poll(() => first.url()).toBe(start)
})

it('goes back by a button of its own to the site before', async () => {
  const page = await show()
  const start = page.url()
  const other = `${foreign.replace('127.0.0.1', 'localhost')}/other`
  await page.evaluate(`void setTimeout(() => (location = '${other}'))`)
  const next = await main.waitForFrame(other)
  await next.waitForFunction(() => document.readyState === 'complete')
  await next.evaluate('void setTimeout(() => history.back())')
  await main.waitForFrame(start)
})

it('comes back after a crash, and after a second one when the user asks', async () => {
  const loads = () => requests.filter((path) => path === '/frail').length
  const site = foreign.replace('127.0.0.1', 'frail.localhost')
  await show(`${site}/frail`)
  async function crash() {
    const target = await terminal.browser.waitForTarget((each) => each.url().startsWith(site))
    void (await target.createCDPSession()).send('Page.crash').catch(() => undefined)
  }
  const view = (await main.$(`zuf-webview[src^="${site}"]`))!
  const back = await view.evaluateHandle((shown) => ({
    done: new Promise((resolve) => shown.addEventListener('load', resolve)),
  }))
  await crash()
  await back.evaluate(({ done }) => done.then(() => 0))
  await crash()
  await main.waitForFunction((shown) => Reflect.get(shown, 'isDead'), {}, view)
  expect(loads()).toBe(2)
  await view.evaluate((shown) => (shown as HTMLElementTagNameMap['zuf-webview']).reload())
  await expect.poll(loads).toBe(3)
})

it('lets a page of our servers open tabs unasked, pass on keys of its frame and keep cookies', async () => {
  await main.evaluate(() => zuf.api.platform.publish('vyr/main/tab/switchById', { windowId: 1 }))
  const frame = main.frames().find((shown) => shown.url().startsWith(`${listed}/web/`))!
  await frame.evaluate(`{
    open('${listed}/mine?t={$user.token}')
    document.cookie = 'c=1; Path=/'
    const inner = document.body.appendChild(document.createElement('iframe')).contentWindow
    const message = (key) => ({ type: 'keyboardWizard', data: JSON.stringify({ eventKeyboard: { key } }) })
    postMessage(message('F8'), '*')
    inner.eval('(message) => parent.postMessage(message, "*")')(message('Pause'))
  }`)
  await expect.poll(() => tabsWith('/mine')).toEqual([expect.stringMatching(/t=[\w-]{16,}$/)])
  await expect.poll(() => main.evaluate('keys')).toEqual(['Pause'])

  // Cookies know no ports: this server shares the host of the listed one.
  const session = await show(`${foreign}/session`)
  expect(await session.evaluate(`fetch('/').then((answer) => answer.text())`)).toContain(
    'c=1; sid=1',
  )
})
