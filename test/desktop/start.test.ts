/*
 * Drives a real terminal through puppeteer and checks its windows, log, page server, message bus,
 * calls between pages, embedded web pages and ways of ending. Functions given to `evaluate` run
 * inside a page, where `zuf` is a global, and just their serialised results come back to the
 * assertions. The tests share `terminal` and `main` and depend on their order: the closing ones
 * stop the terminal and start it again on the same home, which replaces both variables. Whatever
 * crosses processes arrives late, so such effects are polled instead of read once.
 */
import { once } from 'node:events'
import { readdirSync, readFileSync, rmSync, truncateSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

/**
 * Each page looks up its own window through `zuf.id`. If no window is found the result is
 * undefined, which matches neither true nor false in the assertions.
 */
const isVisible = (page: Page) =>
  page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.isVisible())

/**
 * Both are reassigned by the restarts under "closing", so tests must read them when they run and
 * not keep a copy from an earlier start.
 */
let terminal: Terminal
let main: Page
beforeAll(async () => {
  terminal = await startTerminal()
  main = await terminal.page('index')
})
// The arrow function reads `terminal` late, so it stops the one started last. The last test has by
// then let that process exit, so `stop` is called on a terminal that has already ended.
afterAll(() => terminal.stop())

describe('the start', () => {
  it('opens four windows in order and shows only the first', async () => {
    const names = ['index', 'newWindow', 'imWindow', 'messageNotifyWindow'] as const
    // `terminal.page` is passed detached: it is called without its `this` and gets the array index
    // as a second argument.
    const pages = await Promise.all(names.map(terminal.page))
    // `Promise.all` keeps the order of `names`, so the ids 1 to 4 show the order of opening,
    // whichever page was ready first.
    expect(await Promise.all(pages.map((page) => page.evaluate(() => zuf.id)))).toEqual([
      1, 2, 3, 4,
    ])
    await expect.poll(() => Promise.all(pages.map(isVisible))).toEqual([true, false, false, false])
    expect(await main.evaluate(() => zuf.getMainWindowID())).toBe(1)
  })

  it('writes the log of the day', async () => {
    await main.evaluate(() => zuf.api.logger.log({ from: 'page' }, 'warn'))
    // The folder lies below the terminal's own home, so the log of another run does not get in.
    const folder = join(terminal.home, 'data/logs')
    // There are two logs at midnight.
    const daily = () =>
      readdirSync(folder).filter((name) => /^zuf3-\d{4}-\d\d-\d\d\.log/.test(name))
    // The files are read again at each poll, as the line may reach the disk after the call has
    // returned. The m flag lets the pattern match one line among others, and the line ends with a
    // space after the JSON.
    await expect
      .poll(() =>
        daily()
          .map((name) => readFileSync(join(folder, name), 'utf8'))
          .join(''),
      )
      .toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d \[warn\] \{"from":"page"\} $/m)
  })

  it('serves the application folder and nothing outside it', async () => {
    // The URL parser resolves a plain `..` before the request leaves the page. Encoded as %2f or
    // %5c, the separators stay in the path and reach the server as written, whereas `%2e%2e`
    // already counts as `..` for the parser and leaves `/main.ts`.
    const statuses = await main.evaluate(() =>
      Promise.all(
        ['/newWindow', '/..%2fmain.ts', '/%2e%2e/main.ts', '/..%5cmain.ts'].map(
          async (path) => (await fetch(path)).status,
        ),
      ),
    )
    expect(statuses).toEqual([200, 404, 404, 404])
  })
})

describe('the bridge', () => {
  it('carries a topic to the main process and to other windows, later than the call', async () => {
    const other = await terminal.page('newWindow')
    // Awaited before anything is published, since a subscription made later could miss the
    // message. The title serves as a mark that can be read from outside the page.
    await other.evaluate(() =>
      zuf.api.platform.subscribe('ChangeSkin', ({ target }) => (document.title = target)),
    )
    const heardAtOnce = await main.evaluate(async () => {
      let heard = false
      await zuf.api.platform.subscribe('ChangeSkin', () => (heard = true))
      // Not awaited, so `heard` is returned in the same turn as the call. It could be true here
      // only if subscribers were called synchronously.
      void zuf.api.platform.publish('ChangeSkin', { target: 'blue', windowId: 1 })
      return heard
    })
    expect(heardAtOnce).toBe(false)
    await expect.poll(() => other.title()).toBe('blue')
  })

  it('drops what a page had left on the bus when it is reloaded', async () => {
    const other = await terminal.page('newWindow')
    const count = () =>
      other.evaluate(async () => {
        // Local to one call of `count`, so the second round starts from 0 again and counts just
        // what its own subscription hears.
        let heard = 0
        const { platform } = zuf.api
        const slot = await platform.subscribe('tour/stop', () => heard++)
        // Messages keep their order: once the second is heard, so has the first been.
        const ended = new Promise<void>((resolve) => {
          void platform.subscribe('tour/complete', () => resolve())
        })
        void platform.publish('tour/stop')
        void platform.publish('tour/complete')
        await ended
        return [slot, heard]
      })
    expect(await count()).toEqual([0, 1])
    await other.reload()
    // After the reload the slot has moved on from 0 to 1, while the message is still heard exactly
    // once.
    expect(await count()).toEqual([1, 1])
  })

  it('hands out live objects, bytes, errors and answers that are known at once', async () => {
    const answers = await main.evaluate(async () => {
      const { api } = zuf
      // The result can be null, as the refused '../8' below shows, hence the optional calls on
      // `store`.
      const store = await api.fs.createStorageTo('7')
      // The number 5 is read back as the string '5'.
      await store?.set('a', 5)
      // Cutting off the file name leaves the separator at the end, so `${folder}bytes` needs none
      // of its own.
      const folder = (await api.storage.getStoragePath()).replace('storage.json', '')
      // 200 followed by 255 is not valid UTF-8, so these bytes would come back changed if they
      // passed through text on the way.
      await api.fs.writeFile({ path: `${folder}bytes`, content: new Uint8Array([0, 200, 255]) })
      // `getSystemInfo` is read without await, so its answer must be there at once. The bytes are
      // spread into an array because a typed array is not returned from `evaluate` as one, and
      // `missing` is compared in the page because undefined does not survive the serialisation.
      return {
        known: api.os.getSystemInfo().platform,
        stored: await store?.get('a'),
        missing: (await store?.get('b')) === undefined,
        refused: await api.fs.createStorageTo('../8'),
        bytes: [...(await api.fs.readFile(`${folder}bytes`))],
        renamed: await api.fs.rename('/d/report.xlsx', (name, ending) => `${name} (1)${ending}`),
        failure: await api.platform.maxWindow(99).catch((error: Error) => error.message),
      }
    })
    expect(answers).toEqual({
      known: process.platform,
      stored: '5',
      missing: true,
      refused: null,
      bytes: [0, 200, 255],
      renamed: '/d/report (1).xlsx',
      failure: 'There is no window 99',
    })
  })

  it('completes the options of a page to open with those of the window that asks', async () => {
    const other = await terminal.page('imWindow')
    const options = await other.evaluate(
      () =>
        new Promise((resolve) => {
          // Subscribed before the page is opened, so that the message cannot pass unheard.
          void zuf.api.platform.subscribe('openPage/tab/add', resolve)
          void zuf.api.platform.openPage({ url: 'about:blank', windowId: 9 })
        }),
    )
    // The request names window 9, yet 3 comes out: the id of the asking window, third to open,
    // wins over what the caller wrote.
    expect(options).toMatchObject({
      windowId: 3,
      frame: false,
      group: 'zuf://dist/imWindow#/imWindow',
    })
  })

  it('lets a page read at once what it has written', async () => {
    const answers = await main.evaluate(() => {
      const { individual } = zuf.api
      const children = [{ prod_code: '600000', finance_mic: 'XSHG' }]
      // Not awaited: both getters run in the same turn and must already see the new group. They
      // return JSON strings, so the order of the keys is checked too, and `prod_code` and
      // `finance_mic` come back as `ProdCode` and `MarketCode`.
      void individual.updateOptional(JSON.stringify([{ id: 1, name: '银行', children }]))
      return [individual.getIndividualGroup(), individual.getIndividualStock('银行')]
    })
    expect(answers).toEqual([
      '[{"name":"银行","id":1}]',
      '[{"ProdCode":"600000","MarketCode":"XSHG"}]',
    ])
  })

  it('relays a call to an object of another page, with its callbacks', async () => {
    const host = await terminal.page('imWindow')
    await host.evaluate(() => {
      const count = async (to: number, tell: (step: number) => void) => {
        for (let step = 1; step <= to; step++) tell(step)
        return { counted: to }
      }
      // The object has to sit where the path 'api.counter' points, since the path is all that the
      // registration is given.
      Object.assign(zuf.api, { counter: { count } })
      zuf.api.bridge.registerZufApis('api.counter')
    })
    const answer = await main.evaluate(async () => {
      zuf.api.bridge.installZufProxy('api.counter')
      const { counter } = zuf.api as never as Record<
        string,
        Record<string, (...args: unknown[]) => unknown>
      >
      const steps: number[] = []
      // By the time the result is there, `steps` already holds 1, 2 and 3, so the callbacks must
      // arrive before the answer.
      const result = await counter!.count!(3, (step: number) => steps.push(step))
      // The calling page gets a function even for a name that the host's object lacks. The failure
      // comes as a rejection, which `Promise.resolve` makes catchable for a value typed as
      // unknown.
      const failure = await Promise.resolve(counter!.missing!()).catch(
        (error: Error) => error.message,
      )
      return { steps, result, failure }
    })
    expect(answer).toEqual({
      steps: [1, 2, 3],
      result: { counted: 3 },
      failure: '[zuf] 方法不存在: api.counter.missing',
    })
  })
})

describe('pages of the web', () => {
  let sites: Server[]
  const serve = () =>
    new Promise<Server>((resolve) => {
      // `found` is assigned before `__zufReport` is called, so an error from that call cannot keep
      // it from being set.
      const page =
        '<title>Site</title><script>found = typeof zuf === "object" && Object.keys(zuf.api); __zufReport("no report")</script>'
      const server = createServer((_, response) =>
        response.setHeader('Content-Type', 'text/html').end(page),
      ).listen(0, '127.0.0.1', () => resolve(server))
    })
  const addressOf = (server: Server) => `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // The two sites differ in nothing but the port that the system picked, so a match on the host
  // alone would take both for listed.
  beforeAll(async () => (sites = [await serve(), await serve()]))
  afterAll(() => sites.forEach((site) => site.close()))

  it('offers the fixed list to a listed server and nothing to any other', async () => {
    const [listed = '', foreign = ''] = sites.map(addressOf)
    const show = (url: string, listedUrl: string) =>
      main.evaluate(
        async (src, value) => {
          // The list is stored before the view exists and is overwritten by each call of `show`.
          const serverlist = [{ name: 'Web', value }]
          await zuf.api.storage.set('serverlist', JSON.stringify({ serverlist, rsakey: '' }))
          const view = document.createElement('zuf-webview')
          // The listener is attached before `src` is set, or a quick load could go by unnoticed.
          const loaded = new Promise<unknown>((resolve) =>
            view.addEventListener('load', (event) => resolve((event as CustomEvent).detail)),
          )
          view.src = src
          document.body.append(view)
          const { title } = (await loaded) as { title: string }
          const found = await view.executeJavaScript('found')
          // Runs inside the embedded page. Where `zuf` is missing it returns undefined instead of
          // throwing, which is what the foreign site is expected to give.
          const calls = await view.executeJavaScript(`(async () => {
            if (typeof zuf === 'undefined') return
            await zuf.api.platform.setParam({ key: 'k', value: 1 })
            return [await zuf.api.platform.getParam('k'), zuf.api.favorite.getChosenMenu()]
          })()`)
          view.remove()
          return { title, found, calls }
        },
        url,
        listedUrl,
      )
    expect(await show(foreign, listed)).toEqual({ title: 'Site', found: false, calls: undefined })
    expect(await show(listed, listed)).toEqual({
      title: 'Site',
      found: ['platform', 'net', 'quote', 'im', 'favorite', 'individual'],
      calls: [1, '[]'],
    })
  })
})

describe('closing', () => {
  it('only hides an auxiliary window', async () => {
    const other = await terminal.page('newWindow')
    await other.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.show())
    expect(await isVisible(other)).toBe(true)
    await other.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.close())
    // The page still answers after `close`, which shows that its window was hidden and not
    // destroyed.
    await expect.poll(() => isVisible(other)).toBe(false)
  })

  it('ends with the main window, and the stores are there after a restart', async () => {
    await main.evaluate(async () => {
      await zuf.api.storage.set('first', 1)
      await zuf.api.storage.set('second', 2)
    })
    expect(await terminal.stop()).toBe(0)

    // The file is cut as a crash would leave it: only what the last write brought is lost.
    const store = join(terminal.home, 'data/storage.json')
    truncateSync(store, 20)
    terminal = await startTerminal({ home: terminal.home })
    main = await terminal.page('index')
    const read = () =>
      main.evaluate(() => Promise.all(['first', 'second'].map(zuf.api.storage.get)))
    // Only `first` is asserted, because `second` came with the last write and may be lost by the
    // cut. The number 1 is read back as '1'.
    expect((await read())[0]).toBe('1')
  })

  it('lets the page save first also when the system ends the terminal', async () => {
    await main.evaluate(async () => {
      const own = await zuf.api.platform.getWindowById(zuf.id)
      await own?.on('close', () => zuf.api.storage.set('last', 'choice'))
    })
    // Listening starts before the signal is sent, so the exit cannot be missed. The pair [0, null]
    // means that the process ended by itself with code 0 and was not killed by the signal.
    const ended = once(terminal.process, 'exit')
    terminal.process.kill('SIGTERM')
    expect(await ended).toEqual([0, null])
    expect(readFileSync(join(terminal.home, 'data/storage.json'), 'utf8')).toContain('choice')
  })

  it('notes where the next start begins, also when it ends without closing its windows', async () => {
    terminal = await startTerminal({ home: terminal.home })
    main = await terminal.page('index')
    const place = join(terminal.home, 'data/engine/first-window.json')
    // With the old file removed, the one read at the end must have been written while the terminal
    // was ending.
    rmSync(place)
    const ended = once(terminal.process, 'exit')
    // The page disappears during its own call, so the promise may reject; that rejection is
    // expected and swallowed.
    void main.evaluate(() => zuf.api.tool.exitApp()).catch(() => undefined)
    expect(await ended).toEqual([0, null])
    expect(JSON.parse(readFileSync(place, 'utf8'))).toMatchObject({ width: 800, height: 480 })
  })
})
