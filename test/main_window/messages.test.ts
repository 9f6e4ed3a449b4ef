import type { Frame, Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { guestOf } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let main: Page

beforeAll(async () => {
  terminal = await startTerminal()
  main = await terminal.page('index')
  await main.setViewport({ width: 1366, height: 728 })
  await terminal.signIn({ loginName: '13800000002' })
})
afterAll(() => terminal.stop())

const press = (title: string) => main.locator(`header [title="${title}"]`).click()
const click = (page: Page | Frame, caption: string) =>
  page.locator(`button::-p-text(${caption})`).click()
const texts = (page: Page | Frame, selector: string) =>
  page.$$eval(selector, (elements) => elements.map((element) => element.textContent!.trim()))
const isShown = (page: Page) =>
  page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))!.isVisible())
const dialogs = () =>
  main.$$eval('[role=dialog][aria-label]', (all) =>
    all.filter((one) => one.checkVisibility()).map((one) => one.ariaLabel),
  )
const closeDialog = (title: string) =>
  main.locator(`[role=dialog][aria-label="${title}"] [title="关闭"]`).click()
/** The driver itself would wait for ever for a page that goes to acknowledge the key. */
const escapeWithin = (guest: Frame) =>
  guest.evaluate(() => {
    const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })
    setTimeout(() => document.activeElement!.dispatchEvent(escape))
  })
const openFunction = (code: string) =>
  main.evaluate((wanted) => zuf.api.platform.executeFunctionByCode(wanted), code)

describe('a new user', () => {
  const tour = () => texts(main, '.el-tour__title')

  it('is shown both tours, once', async () => {
    await expect.poll(tour).toEqual(['自定义首页'])
    await terminal.picture('tour', main)
    await click(main, '完成')
    await expect.poll(tour).toEqual(['自定义菜单'])
    await click(main, '完成')
    await main.waitForSelector('.tour-mask', { hidden: true })

    await main.reload()
    await main.waitForSelector('[role=tabpanel] zuf-webview')
    await main.locator('nav > button::-p-text(工具)').click()
    await main.waitForSelector('nav [title="关于"]')
    await main.keyboard.press('Escape')
    expect(await tour()).toEqual([])

    await main.evaluate(() => zuf.api.platform.publish('vyr/tour/reset', {}))
    await expect.poll(tour).toEqual(['自定义首页'])
    await main.keyboard.press('Escape')
    await main.waitForSelector('.tour-mask', { hidden: true })
  })

  it('chooses the tiles of the home page; no other page closes that dialog', async () => {
    await press('自定义首页')
    const editor = await guestOf(main, '#/homeList')
    const home = await guestOf(main, '/web/home')
    await home.evaluate(() => parent.postMessage({ type: 'zuf-html-dialog-close' }, '*'))
    await editor.locator('label::-p-text(贵州茅台)').click()
    await click(editor, '保存')
    await expect.poll(dialogs).toEqual([])
    await expect.poll(async () => (await texts(home, '.tile')).join()).toContain('贵州茅台')
  })

  it('sees the home page follow the skin', async () => {
    const home = await guestOf(main, '/web/home')
    for (const [skin, name] of [
      ['蓝色', 'dark'],
      ['白色', 'light'],
    ]) {
      await press('换肤')
      await main.locator(`header li [title="${skin}"]`).click()
      await home.waitForSelector(`html.${name}`)
    }
  })

  it('leaves an editor or the feedback by Escape, also after a click in its page', async () => {
    for (const [title, address] of [
      ['自定义首页', '#/homeList'],
      ['场景菜单', '#/scene-menu'],
      ['用户反馈', '/page/2011'],
    ] as const) {
      await press(title)
      const guest = await guestOf(main, address)
      await guest.locator('label').click()
      await escapeWithin(guest)
      await expect.poll(dialogs).toEqual([])
    }
  })

  it('chooses menus in the editor', async () => {
    const choose = async () => {
      await press('场景菜单')
      const editor = await guestOf(main, '#/scene-menu')
      await editor.locator('label::-p-text(离岸人民币)').click()
      await terminal.picture('scene-editor', main)
      await click(editor, '保存')
      await expect.poll(dialogs).toEqual([])
    }
    await choose()
    await expect.poll(() => texts(main, 'nav > button')).toEqual(['外汇', '工具', '收藏'])
    await choose()
    await expect.poll(() => texts(main, 'nav > button')).toHaveLength(7)
  })
})

it('shows About with its three texts, the guide and the feedback', async () => {
  await openFunction('HQ00010604')
  await main.waitForSelector('::-p-text(Version 0.0.1)')
  await terminal.picture('about', main)
  for (const [link, title, words] of [
    ['免责申明', '免责声明', '不构成任何投资建议'],
    ['用户协议', '隐私协议', '用户行为规范'],
    ['隐私政策', '隐私协议', '我们收集的信息'],
  ] as const) {
    await click(main, link)
    await main.waitForSelector(`article ::-p-text(${words})`)
    if (link === '隐私政策') {
      await click(main, '撤回协议')
      await main.waitForSelector('::-p-text(是否退出Devuzud终端)', { visible: true })
      await terminal.picture('withdrawal', main)
      await main.keyboard.press('Escape')
      await main.waitForSelector('.dark', { hidden: true })
    }
    await closeDialog(title)
  }
  await closeDialog('关于')

  await openFunction('HQ00010606')
  await (await guestOf(main, '/page/10606')).waitForSelector('::-p-text(安装步骤)')
  await closeDialog('excel插件安装引导')

  await press('用户反馈')
  const feedback = await guestOf(main, '/page/2011')
  await feedback.locator('textarea').fill('很好')
  await terminal.picture('feedback', main)
  await click(feedback, '提交')
  await feedback.waitForSelector('::-p-text(感谢您的反馈)')
  await escapeWithin(feedback)
  await expect.poll(dialogs).toEqual([])
})

describe('notices', () => {
  const push = async (title: string) =>
    (await terminal.control<{ sent: number }>('notice', { title, description: '今晚<b>维护' })).sent
  const rows = () => texts(main, '[aria-label="消息中心"] .rows span:nth-child(3)')

  it('pop up, open in the detached window and stand in the history', async () => {
    const [popup, detached] = [
      await terminal.page('messageNotifyWindow'),
      await terminal.page('newWindow'),
    ]
    await expect.poll(() => push('系统维护')).toBe(1)
    await expect.poll(() => isShown(popup)).toBe(true)
    await terminal.picture('notice', popup)
    await click(popup, '查看详情')
    await (await guestOf(detached, 'newsentity')).waitForSelector('::-p-text(今晚<b>维护)')
    await expect.poll(() => Promise.all([popup, detached].map(isShown))).toEqual([false, true])

    await press('消息通知')
    await expect.poll(rows).toHaveLength(20)
    const [first, second] = await rows()
    expect(first).toBe('系统维护')
    await terminal.picture('message-centre', main)
    await main.locator(`.rows [title="${second}"]`).click()
    await expect.poll(() => texts(detached, '[role=tab] span')).toEqual([second])
    await (await guestOf(detached, 'id=notice-2')).waitForSelector(`h1::-p-text(${second})`)
    await terminal.picture('detached', detached)
    for (const arrow of ['下一页', '上一页']) {
      await main.locator(`[aria-label="消息中心"] [aria-label="${arrow}"]`).click()
      await expect.poll(rows).toHaveLength(20)
    }
    // The last press has switched its own arrow off.
    await main.keyboard.press('Escape')
    await expect.poll(dialogs).toEqual([])

    await detached.locator('[role=tab] [title="关闭"]').click()
    await expect.poll(() => isShown(detached)).toBe(false)
    expect(await detached.$('zuf-webview')).toBeNull()
  })

  it('come over one connection after a loss, and follow the check box', async () => {
    const popup = await terminal.page('messageNotifyWindow')
    await terminal.control('drop', { socket: 'notices' })
    await expect.poll(() => push('又来了')).toBe(1)
    await popup.locator('label').click()
    const stored = async () => {
      const user = await zuf.api.fs.createStorageTo('2000002')
      return user!.get('system.setting')
    }
    await expect.poll(() => main.evaluate(stored)).toContain('noeject')
  })

  it('find a tab each in a detached window that takes several, up to eight', async () => {
    const detached = await terminal.page('newWindow')
    await detached.evaluate(() => history.replaceState(null, '', '#/newWindow?mutipleTab=true'))
    const { mainSite } = await main.evaluate(() => zuf.api.user.getNetwork())
    const site = `http://127.0.0.1:${mainSite['@Port']}/web/web/policy.html`
    const open = (page: number) =>
      main.evaluate(
        (url, title) => zuf.api.platform.openPage({ url, title, isOpen: true }),
        `${site}?${page}`,
        `${page}`,
      )
    await open(0)
    await expect.poll(() => isShown(detached)).toBe(true)
    const tabs = () => texts(detached, '[role=tab] span')
    await detached.evaluate('void (isOld = true, setTimeout(() => location.reload()))')
    const isNew = () => detached.evaluate('!window.isOld').catch(() => false)
    await expect.poll(isNew).toBe(true)
    await expect.poll(tabs, { message: 'loaded again' }).toEqual(['0'])
    for (let page = 1; page <= 9; page++) await open(page)
    await detached.waitForSelector('::-p-text(页签已达上限)')
    expect((await tabs()).join('')).toBe('01234567')
    await click(detached, '确定')
    await open(3)
    await expect.poll(() => texts(detached, '[aria-selected=true] span')).toEqual(['3'])
    await detached.locator('[role=tab][title="5"]').click({ button: 'right' })
    await click(detached, '关闭其它')
    await expect.poll(tabs).toEqual(['5'])
  })
})

describe('the chat page', () => {
  const selected = () => main.$eval('[aria-selected=true] span', (tab) => tab.textContent)

  it('takes a shared tab, and opens it again', async () => {
    const chatWindow = await terminal.page('imWindow')
    const first = await guestOf(chatWindow, '/page/2003')
    const name = `行情-'"\\\n</script>`
    await terminal.openView('10100')
    await main.evaluate(
      (title) =>
        zuf.api.platform.publish('vyr/main/tab/name/update', { code: '10100', name: title }),
      name,
    )
    await expect.poll(selected).toBe(name)
    // The share brings the first address back, and so comes while its page loads.
    await main.evaluate(
      (url) => zuf.api.platform.publish('page/im/open', { url }),
      `${first.url()}&again`,
    )
    await press('分享')
    const chat = await chatWindow.waitForFrame(
      (frame) => frame !== first && frame.url() === first.url(),
    )
    await expect.poll(() => texts(chat, 'li')).toEqual([`${name}打开`])
    expect(await isShown(chatWindow)).toBe(true)
    await main.evaluate(() => zuf.api.platform.closeTab())
    await expect.poll(selected).toBe('首页')
    await click(chat, '打开')
    await expect.poll(selected).toBe('行情-浦发银行')
  })

  it('has the keyboard as soon as somebody opens it', async () => {
    const chatWindow = await terminal.page('imWindow')
    const chat = await guestOf(chatWindow, '/page/2003')
    await press('即时通讯')
    await chat.waitForSelector('textarea:focus')
    await chatWindow.keyboard.type('在吗\n')
    await expect.poll(() => texts(chat, 'li')).toContain('在吗复制')
  })

  it('keeps what is not sent yet when the token in its address is renewed, and is loaded with the newest', async () => {
    const chatWindow = await terminal.page('imWindow')
    const chat = await guestOf(chatWindow, '/page/2003')
    const renew = () =>
      main.evaluate(async () => JSON.parse(await zuf.api.user.refreshToken()).accessToken as string)
    await chat.locator('textarea').fill('草稿')
    await renew()
    await chatWindow.locator('[title="关闭"]').click()
    await expect.poll(() => isShown(chatWindow)).toBe(false)
    await press('即时通讯')
    await expect.poll(() => isShown(chatWindow)).toBe(true)
    expect(await chat.$eval('textarea', ({ value }) => value)).toBe('草稿')

    const token = await renew()
    await terminal.control('trouble', { path: '/web/page/2003', times: '1' })
    await chat.evaluate('void setTimeout(() => location.reload())')
    await chatWindow.waitForSelector('::-p-text(网页未能加载)', { visible: true })
    await press('即时通讯')
    await expect.poll(() => chat.url()).toContain(token)
    await chat.waitForSelector('textarea')
  })

  it('opens a shared page by its address, and keeps its own keys from the wizard', async () => {
    const chatWindow = await terminal.page('imWindow')
    const chat = await guestOf(chatWindow, '/page/2003')
    await main.evaluate(async () => {
      const keys: string[] = []
      Object.assign(window, { keys })
      await zuf.api.platform.subscribe('wizard/keybord', (key) => keys.push(key))
    })
    await chat.locator('h1').click()
    await chatWindow.keyboard.press('6')
    const address = new URL('/web/web/policy.html?shared', chat.url()).href
    const share = { functionCode: 'newtab', title: '政策', param: [address, '政策'] }
    await chat.evaluate((text) => zuf.api.im.openShare(text as never), JSON.stringify(share))
    expect((await guestOf(main, '?shared')).url()).toBe(`${address}&themeType=light`)
    expect(await main.evaluate('keys')).toEqual([])
  })

  it('is loaded again after a failure, by whoever opens it, with what was said before and shared meanwhile', async () => {
    const chatWindow = await terminal.page('imWindow')
    await terminal.control('trouble', { path: '/web/page/2003' })
    await Promise.all([chatWindow.waitForNavigation(), chatWindow.evaluate('location.reload()')])
    await press('分享')
    await chatWindow.waitForSelector('::-p-text(网页未能加载)', { visible: true })
    await terminal.control('trouble')
    await press('即时通讯')
    await expect
      .poll(async () => texts(await guestOf(chatWindow, '/page/2003'), 'li'))
      .toEqual([expect.stringContaining('打开'), '在吗复制', expect.stringContaining('打开')])
  })

  it('gives a screenshot up when the window takes another size', async () => {
    const chatWindow = await terminal.page('imWindow')
    await (await guestOf(chatWindow, '/page/2003')).locator('#capture').click()
    await main.waitForSelector('.screenshot')
    await main.setViewport({ width: 1000, height: 700 })
    await main.waitForSelector('.screenshot', { hidden: true })
    await expect.poll(() => isShown(chatWindow)).toBe(true)
  })

  it('gets the marked part of a zoomed window, pixel for pixel', async () => {
    const chatWindow = await terminal.page('imWindow')
    const chat = await guestOf(chatWindow, '/page/2003')
    await main.setViewport(null)
    await main.evaluate(async () => {
      await zuf.api.platform.setZoomFactor(1.3)
      const patch = document.createElement('div')
      patch.style.cssText = `position: fixed; z-index: 500; inset: 200px auto auto 200px; width: 100px; height: 100px; background: #00f`
      document.body.append(patch)
    })
    await expect.poll(() => main.evaluate(() => devicePixelRatio)).toBeCloseTo(1.3)
    await chat.locator('#capture').click()
    await main.waitForSelector('.screenshot')
    expect(await isShown(chatWindow)).toBe(false)

    /** The pointer is told in the window's own pixels. */
    async function drag(...points: [number, number][]) {
      for (const [index, [x, y]] of points.entries()) {
        await main.mouse.move(x * 1.3, y * 1.3)
        if (!index) await main.mouse.down()
      }
      await main.mouse.up()
    }
    const take = (label: string) =>
      main.$eval(`[title="${label}"]`, (button) => (button as HTMLElement).click())
    await drag([200, 200], [260, 260])
    await main.waitForSelector('[role=toolbar]')
    await take('画刷工具')
    await drag([220, 220], [240, 220])
    await drag([260, 260], [400, 300])
    await drag([220, 280], [380, 280])
    await drag([220, 240], [380, 240])
    await take('后退')
    await take('箭头工具')
    await drag([380, 215], [320, 250])
    await take('字体工具')
    await drag([310, 250])
    await main.locator('.screenshot textarea').fill('看这里')
    // This Escape ends the text alone.
    await main.keyboard.press('Escape')
    await terminal.picture('screenshot', main)
    await take('完成')

    const picture = (await chat.waitForSelector('img'))!
    const found = await picture.evaluate(async (image) => {
      await image.decode()
      const { naturalWidth: width, naturalHeight: height } = image
      const pen = new OffscreenCanvas(width, height).getContext('2d')!
      pen.drawImage(image, 0, 0)
      const at = (x: number, y: number) => pen.getImageData(x, y, 1, 1).data.slice(0, 3).join()
      const isBlue = (x: number, y: number) => at(x, y) === '0,0,255'
      return {
        size: [width, height],
        patchEnds: [isBlue(1, 1), isBlue(128, 1), !isBlue(132, 1)],
        stroke: at(65, 104),
        undone: isBlue(65, 52),
        beforeResize: isBlue(39, 26),
      }
    })
    expect(found).toEqual({
      size: [260, 130],
      patchEnds: [true, true, true],
      stroke: '251,56,56',
      undone: true,
      beforeResize: true,
    })
    await expect.poll(() => isShown(chatWindow)).toBe(true)
    await terminal.picture('chat', chatWindow)
  })
})
