import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Frame, Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { Topics } from '@/contract/topics'
import { guestOf } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'
import { skipTours } from '../support/tours'

let terminal: Terminal

const textsOf = (page: Page | Frame, selector: string) =>
  page.$$eval(selector, (found) => found.map((element) => element.textContent.trim()))

const press = (page: Page | Frame, caption: string) =>
  page.locator(`button::-p-text(${caption})`).click()

const windowWith = async (part: string) =>
  (await (await terminal.browser.waitForTarget((target) => target.url().includes(part))).page())!

describe('the sample application', () => {
  let home: Page

  const layers = () =>
    home.$$eval('[data-page]', (found) => found.map((layer) => layer.getAttribute('data-page')))

  async function viewOf(page: string) {
    const frame = await home.waitForSelector(`[data-page="pages/${page}"] iframe`)
    const view = await frame!.contentFrame()
    await view.waitForSelector('button')
    return view
  }

  async function tap(page: string, caption: string, answer?: string) {
    const view = await viewOf(page)
    await press(view, caption)
    if (answer) await expect.poll(async () => (await textsOf(view, '.answer'))[0]).toContain(answer)
  }

  /** The view goes with the click, which the driver would take for a failure and try again for ever. */
  async function leaveDetail(caption: string) {
    const view = await viewOf('detail')
    await view.$eval(`button::-p-text(${caption})`, (button) => {
      setTimeout(() => (button as HTMLElement).click())
    })
  }

  const logged = async () => (await textsOf(home, 'pre'))[0]!
  const chooseTab = (text: string) => home.locator(`zuf-applet footer ::-p-text(${text})`).click()
  const execute = (view: Frame, line: string) => view.evaluate((text) => console.log(text), line)

  beforeAll(async () => {
    terminal = await startTerminal({ variant: 'applet' })
    home = await terminal.page('index')
  })
  afterAll(() => terminal.stop())

  it('stacks a page over its tabs, and goes back', async () => {
    await tap('screen', '打开详情页')
    expect(await textsOf(await viewOf('detail'), '.answer')).toEqual(['页面参数 {"id":"7"}'])
    await home.locator('[aria-label="返回"]').click()
    await expect.poll(layers).toEqual(['pages/screen'])

    await tap('screen', '打开详情页')
    await leaveDetail('回到数据页')
    await expect.poll(layers).toEqual(['pages/screen', 'pages/device'])
    await tap('device', '系统信息', '"windowWidth":375')
    await tap('device', '系统信息', '"model":"Sample"')
  })

  it('changes the title of the tab in view, not of the last one opened', async () => {
    await chooseTab('界面')
    await tap('screen', '修改标题')
    await expect.poll(() => textsOf(home, 'h1')).toEqual(['新的标题', '数据与网络'])
    await tap('screen', '显示角标')
    await expect.poll(() => textsOf(home, 'footer sup')).toEqual(['3'])
  })

  it('answers a dialog with the choice of the user', async () => {
    await tap('screen', '对话框')
    await home.locator('[role="dialog"] ::-p-text(取消)').click()
    await expect.poll(logged).toContain('{"confirm":false,"cancel":true}')
    expect(await home.$('[role="dialog"]')).toBeNull()
  })

  it("uses the application's store, the clipboard and the network", async () => {
    await chooseTab('数据')
    await tap('device', '写入存储', 'native.writeData')
    const onDisk = () => readFileSync(join(terminal.home, 'data/storage.json'), 'utf8')
    expect(onDisk()).toContain('已保存')
    await tap('device', '删除存储', 'native.deleteData')
    expect(onDisk()).not.toContain('已保存')
    await tap('device', '写入存储', 'native.writeData')
    await tap('device', '读取存储', '{"result":"已保存"}')
    await tap('device', '写入剪贴板', 'native.setClipBoardContent')
    await tap('device', '读取剪贴板', '来自小程序')
    await tap('device', '发送请求', '{"method":"POST","params":{"text":"你好"}}')
    await expect.poll(logged).toMatch(/\[request\] http.*\/echo/)
  })

  it('gives a sixth connection the place of one of the five', async () => {
    for (const id of [1, 2, 3, 4, 5]) await tap('device', '建立连接', `wscb_${id}`)
    await tap('device', '建立连接')
    await expect.poll(async () => (await logged()).match(/onOpen|onClose/g)).toHaveLength(7)
    await tap('device', '发送消息', '{"event":"onMessage","data":"你好"}')
  })

  it('runs only lines that begin with the word, and logs what fails', async () => {
    const view = await viewOf('device')
    await execute(view, 'a user wrote execute:console.log("injected")')
    await execute(view, 'Execute :Promise.reject(new Error("too late"))')
    await expect.poll(logged).toContain('[error] Error: too late')
    expect(await logged()).not.toContain('injected')
  })

  it("serves a view its mini-program's folder and nothing else", async () => {
    const view = await viewOf('device')
    const loads = (address: string) =>
      view.evaluate(
        (src) =>
          new Promise((resolve) => {
            const [onload, onerror] = [() => resolve(true), () => resolve(false)]
            document.head.append(
              Object.assign(document.createElement('link'), {
                rel: 'stylesheet',
                href: src,
                onload,
                onerror,
              }),
            )
          }),
        address,
      )
    expect(await loads('app.miniapp.css?again')).toBe(true)
    expect(await loads('..%2fminiapp%2fapp.miniapp.css')).toBe(false)
    expect(await loads('http://miniapp.zuf.localhost/app.miniapp.css')).toBe(false)
    expect(await view.evaluate(() => 'zuf' in window)).toBe(false)
  })

  it('fills a view that has loaded anew, as after a crash, with what it showed', async () => {
    await tap('device', '网络状态', 'WIFI')
    const view = await viewOf('device')
    await Promise.all([view.waitForNavigation(), view.evaluate('location.reload()')])
    await view.waitForSelector('.answer::-p-text(WIFI)')
  })

  it('takes a stray "%" in the query of a page as it stands', async () => {
    await execute(await viewOf('device'), 'execute:mini.navigateTo("pages/detail?rate=5%")')
    expect(await textsOf(await viewOf('detail'), '.answer')).toEqual(['页面参数 {"rate":"5%"}'])
    await leaveDetail('返回上一页')
    await expect.poll(layers).not.toContain('pages/detail')
  })

  it('neither hears nor tells a site that a view has gone to', async () => {
    const backend = await home.evaluate('zuf.api.sample.getBackend()')
    await (await viewOf('screen')).evaluate(`location.href = '${backend}/web/web/policy.html'`)
    const site = await guestOf(home, 'policy')
    await site.waitForSelector('::-p-text(隐私政策)')
    await execute(site, 'execute:console.log("foreign")')
    await site.evaluate('told = []; __bridge__ = { patch: (page) => told.push(page) }')
    await chooseTab('界面')
    await chooseTab('数据')
    await tap('device', '读取存储', '已保存')
    expect(await logged()).not.toContain('foreign')
    expect(await site.evaluate('told')).toEqual([])
  })

  it('begins anew at a reload', async () => {
    await press(home, '重新加载')
    await expect.poll(async () => (await logged()).match(/已启动/g)).toHaveLength(2)
    expect(await layers()).toEqual(['pages/screen'])
    expect(await textsOf(home, 'h1, footer sup')).toEqual(['小程序示例'])
    await tap('screen', '显示提示', 'miniapp.showToast')
  })

  it('runs as a desklet, whose window shows every page and can be closed', async () => {
    await press(home, '桌面小程序')
    const desklet = await windowWith('template?path=file')
    await press(desklet, '打开详情页')
    await press(desklet, '返回上一页')
    await expect.poll(() => textsOf(desklet, 'button')).toContain('对话框')
    const id = await desklet.evaluate(() => zuf.id)
    await home.evaluate(async (own) => (await zuf.api.platform.getWindowById(own))?.close(), id)
    await expect.poll(() => desklet.isClosed()).toBe(true)
  })

  it('fills the index page with the phone', async () => {
    await press(home, '独立窗口')
    const view = await guestOf(await windowWith('/applet?applet='), 'template')
    await press(view, '切换到数据页')
    await expect.poll(() => textsOf(view.page(), 'h1')).toEqual(['小程序示例', '数据与网络'])
  })

  it('shows a group of pages as tabs, and closes its window with the last one', async () => {
    await press(home, '多标签页面')
    const page = await windowWith('page-with-tabs')
    const first = await guestOf(page, 'web/agreement')
    const names = () => textsOf(page, '[role="tab"]')
    const selected = () => textsOf(page, '[aria-selected="true"]')
    const add = (tab: Topics['page-with-tabs/add']) =>
      home.evaluate((data) => zuf.api.platform.publish('page-with-tabs/addsample', data), tab)

    await add({ url: first.url().replace('agreement', 'policy') })
    await expect.poll(names).toEqual(['用户协议', '隐私政策'])
    await (await guestOf(page, 'web/policy')).evaluate(() => (document.title = '第二页'))
    await first.evaluate(() => (document.title = '第一页'))
    await expect.poll(names).toEqual(['第一页', '第二页'])
    expect(await selected()).toEqual(['第二页'])
    await add({ url: first.url(), title: '重复' })
    await expect.poll(selected).toEqual(['第一页'])
    expect(await textsOf(page, 'nav p')).toEqual([])
    await terminal.picture('page-with-tabs', page)

    await first.evaluate(() => (document.body.onclick = () => open('?linked')))
    await first.click('h1')
    await expect.poll(names).toEqual(['第一页', '第二页', '用户协议'])
    await page.click('[aria-selected="true"] button')
    await expect.poll(selected).toEqual(['第二页'])
    await page.click('[role="tab"] button')
    await expect.poll(names).toEqual(['第二页'])
    await page.$eval('[role="tab"] button', (button) => button.click())
    await expect.poll(() => page.isClosed()).toBe(true)
    expect(await home.evaluate(() => zuf.api.platform.getPageGroupMap())).toEqual({})
  })
})

describe('the demo page', () => {
  const TITLE = '同源ZUF示例'
  let main: Page
  let demo: Frame

  const tabs = async () => (await main.evaluate(() => zuf.api.platform.getAllTabsMeta())) ?? []
  const titles = async () => (await tabs()).map(({ title }) => title)
  const activeId = async () => (await main.evaluate(() => zuf.api.platform.getActiveTab()))?.id
  const logged = async () => (await textsOf(demo, 'pre'))[0]!

  /** Presses a button, also in a tab that is not in view. */
  async function act(name: string, page = demo) {
    const button = await page.waitForSelector(`[data-action="${name}"]`)
    await button!.evaluate((found) => (found as HTMLElement).click())
  }

  const enterId = (id: string) =>
    demo.$eval(
      'input',
      (field, value) => Object.assign(field, { value }).dispatchEvent(new Event('input')),
      id,
    )

  async function openCopy() {
    await act('open-local')
    await expect.poll(titles).toContain('同源功能副本')
    await (await guestOf(main, 'from=openPage')).waitForSelector('button')
    return (await tabs()).at(-1)!.id
  }

  /** Resolves when the frame has another document than now. */
  async function reloaded(frame: Frame, action: () => Promise<unknown>) {
    await frame.evaluate('window.isOld = true')
    await action()
    await frame.waitForFunction('!window.isOld && document.readyState === "complete"', {
      polling: 50,
    })
  }

  beforeAll(async () => {
    terminal = await startTerminal({ variant: 'demo' })
    // This user's home tab is a page, which can be seen to load again.
    main = await terminal.signIn({ loginName: '13800000002' })
    await skipTours(main)
    demo = await guestOf(main, 'zuf-same-origin-demo')
  })
  afterAll(() => terminal.stop())

  it('opens after the home tab, has loaded, and lists the tabs', async () => {
    await demo.waitForSelector(`pre::-p-text(${TITLE})`)
    expect(await titles()).toEqual(['首页', TITLE])
    await main.waitForSelector('.waiting', { hidden: true })
    await act('set-param')
    await expect.poll(logged).toMatch(/^\[\d\d:\d\d:\d\d\] getParam 返回\n"demo-\d+"\n\n/)
    await terminal.picture('demo', main)
  })

  it.each(['close-tab', 'close-by-id', 'simulate-x', 'close-by-id-input'])(
    'closes a tab by %s',
    async (name) => {
      await enterId(await openCopy())
      await act(name)
      await expect.poll(titles).toEqual(['首页', TITLE])
    },
  )

  it('is asked before its tab closes while it is edited', async () => {
    await openCopy()
    const copy = await guestOf(main, 'from=openPage')
    await act('tab-start-editing', copy)
    await copy.waitForFunction('window.beforeTabClose')
    await act('simulate-x', copy)
    await copy.waitForSelector('pre::-p-text(主窗口调用了 beforeTabClose)')
    expect(await titles()).toHaveLength(3)

    await act('tab-stop-editing', copy)
    await act('simulate-x')
    await expect.poll(titles).toHaveLength(2)
  })

  it('gives its title to a tab that has none', async () => {
    await main.evaluate(
      (url) => zuf.api.platform.openPage({ url }),
      `${demo.url().split('?')[0]}?unnamed`,
    )
    await expect.poll(titles).toEqual(['首页', TITLE, TITLE])
    await (await guestOf(main, 'unnamed')).evaluate(() => (document.title = '改名'))
    await expect.poll(titles).toEqual(['首页', TITLE, '改名'])
  })

  it.each(['open-scene-menu', 'open-showwindow'])(
    'opens a dialog by %s, which closes itself',
    async (name) => {
      await act(name)
      const inside = await guestOf(main, '?scene-menu')
      await inside.waitForSelector('button')
      await act('close-window')
      await expect.poll(() => inside.detached).toBe(true)
    },
  )

  it('switches and refreshes tabs, and takes no id for the home tab', async () => {
    const [homeTab, own] = await tabs()
    const homePage = await guestOf(main, '/web/home')
    await enterId('')
    await act('close-by-id-input')
    await expect.poll(logged).toMatch(/^.{10} 请输入要关闭的标签ID。/)
    await act('switch-by-id')
    await expect.poll(activeId).toBe(homeTab!.id)
    await reloaded(homePage, () => act('force-refresh-home'))

    await enterId(own!.id)
    await act('switch-by-id')
    await expect.poll(activeId).toBe(own!.id)
    await reloaded(demo, () => act('force-refresh'))
    await reloaded(homePage, () => act('goto-home-refresh'))
    expect(await activeId()).toBe(homeTab!.id)
  })

  it.each([
    ['force-refresh-menu', 'vyr/menu/refresh', {}],
    ['reset-tour', 'vyr/tour/reset', { from: 'zuf-same-origin-demo' }],
  ] as const)('reaches the main window by %s', async (name, topic, data) => {
    await main.evaluate(async (wanted) => {
      Object.assign(window, { heard: undefined })
      await zuf.api.platform.subscribe(wanted, (heard) => Object.assign(window, { heard }))
    }, topic)
    await act(name)
    await expect.poll(() => main.evaluate('heard')).toMatchObject(data)
  })

  it('is not for a guest to open, like any page of the application', async () => {
    const homePage = await guestOf(main, '/web/home')
    await expect(
      homePage.evaluate((url) => zuf.api.platform.openPage({ url }), demo.url()),
    ).rejects.toThrow("may not open the application's own pages")
  })

  it('asks for an outside site, and logs what fails', async () => {
    // No test goes out to the web.
    await main.evaluate(() => {
      zuf.api.platform.openPage = ({ title }) => Promise.reject(`no way to ${title}`)
    })
    await act('open-external')
    await expect.poll(logged).toMatch(/open-external 失败\n"no way to Example"[^]*"external": true/)
  })
})
