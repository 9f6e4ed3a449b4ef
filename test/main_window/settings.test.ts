import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { guestOf, inDialog } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let main: Page

async function start(loginName = '13800000001') {
  terminal = await startTerminal({ home: terminal?.home })
  main = await terminal.page('index')
  await main.locator('[placeholder="请输入手机号/邮箱"]').fill(loginName)
  await main.locator('[placeholder="请输入密码"]').fill('Terminal-2026')
  await main.$eval('label::-p-text(记住密码)', (text) => {
    text.closest('label')!.querySelector<HTMLElement>('input:not(:checked)')?.click()
  })
  await main.locator('[type="submit"]:enabled').click()
  await main.waitForSelector('[data-code]')
}

async function restart(loginName?: string) {
  await terminal.stop()
  await start(loginName)
}

async function openSettings(page: string) {
  await main.evaluate(() => zuf.api.platform.publish('vyr/main/tab/create', { code: '2' }))
  const settings = inDialog(main, '系统设置')
  await settings.press(page)
  return settings
}

const look = () =>
  main.evaluate(() => ({
    font: getComputedStyle(document.documentElement).fontSize,
    colours: document.querySelector('#app')!.classList[1],
    zoom: Math.round(devicePixelRatio * 100),
    hasNews: !!document.querySelector('.news-marquee'),
    indices: [...document.querySelectorAll('.index-marquee .entry')].map((entry) =>
      entry.firstChild!.textContent!.trim(),
    ),
  }))

const GREEN = 'rgb(43, 138, 62)'

const openGuest = () =>
  main.evaluate(async () => {
    const { mainSite } = await zuf.api.user.getNetwork()
    const url = `http://127.0.0.1:${mainSite['@Port']}/web/home`
    await zuf.api.platform.publish('vyr/main/tab/create', { isThird: true, title: '网页', url })
  })

const lookOfGuest = async () =>
  (await guestOf(main, '/web/home')).evaluate(() => {
    const rise = document.body.appendChild(
      Object.assign(document.createElement('b'), { className: 'up' }),
    )
    return [getComputedStyle(document.body).fontSize, getComputedStyle(rise).color]
  })

const chosen = {
  font: '14px',
  colours: 'white-green',
  zoom: 115,
  hasNews: false,
  indices: ['上证指数', '深证成指', '恒生指数', '创业板指'],
}

beforeAll(() => start())
afterAll(() => terminal.stop())

async function openByHotKey(key: string) {
  await main.keyboard.type(key)
  await main.waitForSelector('.keyboard-wizard ::-p-text(行情列表)')
  await main.keyboard.press('Enter')
  await main.waitForSelector('[data-code="10200"]', { visible: true })
}

it('moves a hot key, but not onto one that is taken', async () => {
  await openByHotKey('HQ')
  const settings = await openSettings('快捷键')
  await settings.press('菜单快捷键')
  await main.locator(`${settings.dialog} .entry ::-p-text(HQ)`).click({ count: 2 })
  const editor = inDialog(main, '编辑快捷键')
  await editor.fill('请输入数字或字母', '60')
  await editor.press('确定')
  await editor.seen('该快捷键已被')
  await terminal.picture('settings-keys', main)
  await editor.pressIcon('清除')
  await editor.fill('请输入数字或字母', '12')
  await editor.press('确定')
  await editor.gone()
})

it('keeps Tab within the dialog, both ways', async () => {
  const settings = await openSettings('基本设置')
  for (const shift of ['down', 'up'] as const) {
    await main.keyboard[shift]('Shift')
    for (let presses = 0; presses < 10; presses++) {
      await main.keyboard.press('Tab')
      expect(await main.$(`${settings.dialog} :focus`)).not.toBeNull()
    }
  }
})

it('acts at once on what the user chooses', async () => {
  await openGuest()
  await expect.poll(lookOfGuest).toEqual(['14px', 'rgb(224, 49, 49)'])
  const settings = await openSettings('基本设置')
  await settings.tick('不弹出')
  await terminal.picture('settings-basic', main)

  await settings.press('显示设置')
  await settings.tick('显示资讯')
  await settings.tick('显示在列表最上面')
  await main.locator(`${settings.dialog} .marquee button`).click()
  const picker = inDialog(main, '指数内容设置')
  await picker.seen('北证50')
  await picker.fill('请输入指数名称', '恒生')
  await picker.seen('恒生中资指数')
  await terminal.picture('settings-picker', main)
  await main.keyboard.press('Enter')
  await picker.pressIcon('添加')
  await main.locator('[aria-label="已选"] ::-p-text(恒生指数)').click()
  await picker.pressIcon('上移')

  await main.keyboard.down('Shift')
  await main.locator('[aria-label="已选"] ::-p-text(上证指数)').click()
  await main.keyboard.up('Shift')
  await picker.pressIcon('移除')
  await inDialog(main, '警告').seen('已选指数最少保留2个')
  await main.keyboard.press('Escape')
  expect((await look()).indices).toHaveLength(3)
  await picker.press('确定')

  await settings.press('外观设置')
  await settings.pressIcon('字号4')
  await settings.tick('红跌绿涨')
  // Last: the driver's pointer misses in a window that is zoomed.
  await settings.tick('大型')
  await expect.poll(look).toEqual(chosen)
  await expect
    .poll(() => main.$eval('.index-marquee', (all) => all.textContent))
    .not.toContain('--')
  await expect.poll(lookOfGuest).toEqual(['18px', GREEN])
  await terminal.picture('settings-appearance', main)
  const beside = await terminal.page('newWindow')
  await beside.waitForFunction(() => getComputedStyle(document.documentElement).fontSize === '14px')
})

it('has it all after a restart, and not for another user', async () => {
  await restart('13800000005')
  await expect.poll(look).toMatchObject({ font: '12px', colours: 'white-red', hasNews: true })

  await restart()
  await expect.poll(look).toEqual(chosen)
  await openGuest()
  await expect.poll(lookOfGuest).toEqual(['18px', GREEN])
  const hotKeysFor = (inputKey: string) =>
    main.evaluate(
      (query) =>
        new Promise((resolve) =>
          zuf.api.fin.cache.getWizardData(query, (items) =>
            resolve(items.filter((item) => item.prod_name === '行情列表').length),
          ),
        ),
      { inputKey, count: 50, shortcuts: true, filterMarket: [] },
    )
  await expect.poll(() => hotKeysFor('12')).toBe(1)
  expect(await hotKeysFor('HQ')).toBe(0)
  // The history knows the old key.
  await main.$eval('footer ::-p-text(代码/名称/简拼/功能)', (entry) =>
    entry.closest('button')!.click(),
  )
  const entry = (await main.waitForSelector('[aria-label=浏览历史] li'))!
  await entry.evaluate((item) => item.dispatchEvent(new MouseEvent('dblclick')))
  await main.waitForSelector('[data-code="10200"]', { visible: true })
  await main.evaluate(() => zuf.api.platform.closeTab())
  await openByHotKey('12')
})

it('hears of what is chosen in the settings’ own window', async () => {
  await main.evaluate(() => zuf.api.platform.publish('open', { id: 'setting' }))
  const target = await terminal.browser.waitForTarget((each) => each.url().includes('#/setting'))
  const own = await target.asPage()
  const settings = inDialog(own, '系统设置')
  await settings.press('外观设置')
  await settings.pressIcon('字号2')
  await settings.tick('常规')
  await expect.poll(look).toEqual({ ...chosen, font: '12px', zoom: 100 })
  await terminal.picture('settings-window', own)
  await own.keyboard.press('Escape').catch(() => undefined) // The window goes while it is asked.
  await expect.poll(async () => terminal.browser.targets().includes(target)).toBe(false)
})

it('opens with an older record that knows no marquees, and offers the usual indices', async () => {
  await main.evaluate(async () => {
    const user = (await zuf.api.fs.createStorageTo('2000001'))!
    const record = JSON.parse((await user.get('system.setting'))!)
    record.business = { position: 'above' }
    await user.set('system.setting', JSON.stringify(record))
  })
  await main.reload()
  await main.waitForSelector('::-p-text(已连接)')
  const settings = await openSettings('显示设置')
  await main.locator(`${settings.dialog} .marquee button`).click()
  await main.waitForSelector('[aria-label="已选"] ::-p-text(科创50)')
  await inDialog(main, '指数内容设置').press('取消')
})

it('shows the choices that act elsewhere as they were left', async () => {
  const ticked = () =>
    main.$$eval('[role="radiogroup"] :checked', (all) =>
      all.map((each) => each.parentElement!.innerText.trim()),
    )
  const settings = await openSettings('基本设置')
  await expect.poll(ticked).toEqual(['不弹出'])
  await settings.tick('启动终端时自动登录')
  await settings.press('显示设置')
  await expect.poll(ticked).toEqual(['显示在列表最上面'])
  await main.keyboard.press('Escape')
  await settings.gone()
})

it('changes mail address, mobile number and password', async () => {
  const settings = await openSettings('账号安全')
  await settings.seen('Windows 终端')

  async function askForCode(title: string, label: string, contact: string) {
    const form = inDialog(main, title)
    await settings.press(title)
    await inDialog(main, '提示').press('确认')
    await form.fill(label, contact)
    await form.press('获取验证码')
    await form.seen('重新获取')
    await form.fill('验证码', (await terminal.control<Record<string, string>>('codes'))[contact]!)
    return form
  }

  const mail = await askForCode('更换邮箱', '新邮箱', 'new@devuzud.example')
  await mail.fill('密码', 'wrong')
  await mail.press('确认')
  await mail.seen('密码错误')
  await terminal.picture('settings-mail', main)
  await mail.fill('密码', 'Terminal-2026')
  await mail.press('确认')
  await mail.gone()

  const taken = await askForCode('更换手机', '新手机号码', '13800000002')
  await taken.press('确认')
  await taken.seen('已被其他账号使用')
  await taken.press('取消')
  await (await askForCode('更换手机', '新手机号码', '13900000001')).press('确认')
  await expect
    .poll(() => main.$$eval('input[readonly]', (all) => all.map(({ value }) => value)))
    .toEqual(['13900000001', '13900000001', 'new@devuzud.example'])

  // A terminal that starts anew would be out of this test's hands.
  await main.evaluate(() => {
    zuf.api.tool.relaunchApp = async () => void (document.title = 'relaunched')
  })
  await settings.press('修改密码')
  const form = inDialog(main, '修改密码')
  await form.fill('原密码', 'Terminal-2026')
  await form.fill('新密码', 'Another-2027')
  await form.fill('确认密码', 'Another-2027')
  await terminal.picture('settings-password', main)
  await form.press('确定')
  await inDialog(main, '提示').seen('密码已修改，请重新登录')
  await expect.poll(() => main.title()).toBe('relaunched')

  const after = await main.evaluate(async () => {
    const stored = JSON.parse((await zuf.api.storage.get('allStorage'))!)
    const [{ loginName, password }] = stored['login.users']
    const { user, tool } = zuf.api
    return [
      stored['login.isAutologin'],
      loginName,
      await tool.reveal(password),
      await user.userInfo(),
    ]
  })
  expect(after).toEqual([true, '13900000001', 'Another-2027', null])
})
