import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest'
import { createCage } from '@/shell/desktop/x11/cage'
import { openDisplay } from '@/shell/desktop/x11/display'
import { createHiding } from '@/shell/desktop/x11/hiding'
import { startDesktop, type Desktop } from '../support/desktop'
import { guestOf } from '../support/hands'
import { startTerminal, type Terminal } from '../support/terminal'

let desktop: Desktop
let terminal: Terminal
let page: Page

const first = () => desktop.first()

const pull = (from: [number, number], by: [number, number], wanted: object) =>
  desktop.pull(page, first, from, by, wanted)

describe.runIf(process.platform === 'linux')('on a real desktop', () => {
  beforeAll(async () => {
    desktop = await startDesktop()
    terminal = await startTerminal({ display: desktop.display })
    page = await terminal.page('index')
    await terminal.page('messageNotifyWindow')
  })

  afterAll(async () => {
    await terminal?.stop()
    desktop?.stop()
  })

  it('is one window of its own, with no frame but its own buttons', async () => {
    await expect
      .poll(desktop.windows)
      .toMatchObject([{ class: 'Devuzud', iconSize: 64, hasFrame: false, width: 800, height: 480 }])
    await page.waitForSelector('[title="最小化"]', { visible: true })
  })

  it('moves by its title, and the keyboard stays where it was', async () => {
    const { x, y } = await first()
    await page.focus('input')
    await pull([500, 12], [-100, 50], { x: x - 100, y: y + 50, width: 800 })
    expect(await page.evaluate('document.activeElement.tagName')).toBe('INPUT')
  })

  it('shows no bubble of a browser after the sign-in', async () => {
    await terminal.signIn()
    await page.waitForFunction(() => document.body.innerText.includes('贵州茅台'))
    await expect.poll(first).toMatchObject({ width: 1600, height: 900, hasFrame: false })
    // The bubble would stand in the upper right corner, and keep the pointer from the page.
    await page.evaluate(`reached = []; addEventListener('mousemove', ({ x }) => reached.push(x))`)
    for (const x of [600, 1400, 700]) {
      await desktop.use('mousemove', x, 200)
      await expect.poll(() => page.evaluate('reached')).toContain(x)
    }
  })

  it('hears a global key until it is given back', async () => {
    const register = (key: string, name: string) =>
      page.evaluate(
        `zuf.api.shortcuts.register({ key: '${key}', callback: () => heard.push('${name}') })`,
      )
    await page.evaluate('heard = []')
    expect(await register('Ctrl+Shift+F5', 'replaced')).toBe(true)
    expect(await register('Ctrl+Shift+F5', 'kept')).toBe(true)
    expect(await register('Alt+!', 'given back')).toBe(true)
    // The window manager has this one.
    expect(await register('Alt+F4', 'taken')).toBe(false)
    await desktop.use('key', 'alt+shift+1')
    await expect.poll(() => page.evaluate('heard')).toEqual(['given back'])
    await page.evaluate(() => zuf.api.shortcuts.unregister('Alt+!'))
    await desktop.use('key', 'alt+shift+1', 'ctrl+shift+F5')
    await expect.poll(() => page.evaluate('heard')).toEqual(['given back', 'kept'])
  })

  it('answers the keys of the menu, and tells of full screen', async () => {
    await page.evaluate(`zuf.api.platform.getWindowById(zuf.id).then(async (own) => {
      for (const event of ['enter-full-screen', 'leave-full-screen']) await own.on(event, () => (told = event))
    })`)
    const steps: [words: string, question: string, answer: unknown][] = [
      ['key F11', 'window.told', 'enter-full-screen'],
      ['key F11', 'window.told', 'leave-full-screen'],
      ['key shift+F10', `document.querySelectorAll('[role=menu]').length`, 1],
      ['key Escape', `document.querySelectorAll('[role=menu]').length`, 0],
      ['key ctrl+equal', 'innerWidth', 1454],
      ['key ctrl+0', 'innerWidth', 1600],
      ['keydown ctrl click 4 keyup ctrl', 'innerWidth', 1454],
      ['keydown ctrl click 4 keyup ctrl', 'innerWidth', 1322],
      ['keydown ctrl click 5 keyup ctrl', 'innerWidth', 1454],
      ['key ctrl+0', 'innerWidth', 1600],
    ]
    for (const [words, question, answer] of steps) {
      await desktop.use(...words.split(' '))
      await expect.poll(() => page.evaluate(question)).toBe(answer)
    }
  })

  const closing = ['ctrl+w', 'ctrl+F4', 'ctrl+shift+w', 'ctrl+shift+q']
  const engineKeys = [
    'shift+Escape',
    'ctrl+shift+Delete',
    'ctrl+shift+m',
    'ctrl+j',
    'ctrl+p',
    'F12',
    ...closing,
  ]

  it("answers none of the engine's own keys, also while a dialog keeps them to itself", async () => {
    await page.evaluate(`left = 0; addEventListener('blur', () => left++)
      addEventListener('keyup', ({ key }) => (released = key))`)
    await desktop.use('key', ...engineKeys, 'Pause')
    await expect.poll(() => page.evaluate('window.released')).toBe('Pause')
    await page.evaluate(`document.body.onkeydown = (event) => event.stopPropagation()`)
    await desktop.use('key', ...engineKeys, 'Scroll_Lock')
    await expect.poll(() => page.evaluate('released')).toBe('ScrollLock')
    await page.evaluate('document.body.onkeydown = null')
    expect([await page.evaluate('left'), (await desktop.windows()).length]).toEqual([0, 1])
  })

  it('leaves no key to the engine that a page of the web keeps to itself', async () => {
    await page.locator('header [title="用户反馈"]').click()
    const guest = await guestOf(page, '/web/page/2011')
    await guest.locator('h2').click()
    await guest.evaluate(`addEventListener('keyup', ({ key }) => (released = key))`)
    for (const stop of ['stopPropagation', 'stopImmediatePropagation']) {
      await guest.evaluate(`document.onkeydown = (event) => event.${stop}(); released = ''`)
      await desktop.use('key', ...engineKeys, 'Pause')
      await expect.poll(() => guest.evaluate('released')).toBe('Pause')
    }
    expect(await desktop.windows()).toHaveLength(1)
  })

  it('loads a page of the web again by Ctrl+R, and nothing around it', async () => {
    const guest = await guestOf(page, '/web/page/2011')
    await guest.evaluate('document.onkeydown = null')
    await desktop.use('key', 'ctrl+r')
    await expect.poll(() => guest.evaluate('typeof released').catch(() => '')).toBe('undefined')
    expect(await page.evaluate('released')).toBe('ScrollLock')
    await page.locator('[role=dialog][aria-label="反馈"] header button').click()
  })

  it('stays as it is when Ctrl+R is pressed over a page of the web that is still on its way', async () => {
    await terminal.control('trouble', { path: '/web/page/2011', kind: 'held' })
    await page.evaluate(`asked = false; addEventListener('beforeunload', () => (asked = true))`)
    await page.evaluate(`document.querySelector('header [title="用户反馈"]').click()`)
    const focused = `document.querySelector('[role=dialog] iframe')?.focus(), document.activeElement.localName`
    await expect.poll(() => page.evaluate(focused)).toBe('iframe')
    await desktop.use('key', 'ctrl+r')
    await expect.poll(() => page.evaluate('window.asked')).toBe(true)
    await terminal.control('trouble')
    await terminal.control('release')
    await guestOf(page, '/web/page/2011')
    await page.locator('[role=dialog][aria-label="反馈"] header button').click()
  })

  it('comes back from the task bar as it was minimised', async () => {
    await page.locator('header [title="最小化"]').click()
    await expect.poll(async () => (await first()).isShown).toBe(false)
    await desktop.use('windowactivate', (await first()).id)
    await expect.poll(first).toMatchObject({ isShown: true, width: 1600, height: 900 })
    expect((await first()).states).toContain('MAXIMIZED_VERT')
  })

  it('stays on the screen while it asks for a file', async () => {
    // A window is back before its state says so.
    await expect.poll(async () => (await first()).states).not.toContain('HIDDEN')
    const told = await desktop.follow((await first()).id, '_NET_WM_STATE')
    let answer: object | undefined
    void page
      .evaluate(() => zuf.api.platform.showDialog({ type: 'save' }))
      .then((given) => (answer = given))
    await expect.poll(desktop.question).toBeTruthy()
    await desktop.use('windowactivate', '--sync', (await desktop.question())!.id)
    // The question is there before it hears keys.
    await expect
      .poll(() => desktop.use('key', 'Escape').then(() => answer))
      .toMatchObject({ canceled: true })
    expect(told()).not.toContain('HIDDEN')
  })

  it('cancels a question for a file that would stay before the reason of a forced sign-out', async () => {
    const answer = page.evaluate(() => zuf.api.platform.showDialog({ type: 'save' }))
    await expect.poll(desktop.question).toBeTruthy()
    await page.evaluate(async () => {
      const own = await zuf.api.platform.getWindowById(zuf.id)
      await own?.moveTop({ mayTakeKeyboard: true })
    })
    expect(await answer).toMatchObject({ canceled: true })
    await expect.poll(desktop.typedInto).toBe((await first()).id)
  })

  it('leaves the maximised state by its title, and is sized at its edges down to its least size', async () => {
    await pull([800, 15], [20, 60], { states: [], y: 60, width: 1366, height: 728 })
    const { x } = await first()
    await page.waitForSelector('html > div')
    await pull([1, 300], [-40, 0], { x: x - 40, width: 1406 })
    await pull([1, 300], [300, 0], { x, width: 1366 })
  })

  it('is minimised by Ctrl+M, unless the page takes the key', async () => {
    await desktop.use('key', 'ctrl+m', 'ctrl+minus')
    await expect.poll(() => page.evaluate('devicePixelRatio')).toBeLessThan(1)
    expect(await first()).toMatchObject({ isShown: true })

    await page.evaluate(async () => (await zuf.api.platform.getWindowById(2))?.show())
    const other = await terminal.page('newWindow')
    await other.waitForFunction(() => document.hasFocus())
    // A window is there before the keyboard is.
    await expect.poll(desktop.typedInto).toBe((await desktop.windows())[1]!.id)
    await desktop.use('key', 'ctrl+m')
    await expect.poll(desktop.windows).toMatchObject([{ states: [] }, { states: ['HIDDEN'] }])

    // Closed from the task bar, and wanted for something new.
    await page.evaluate(async () => {
      const other = await zuf.api.platform.getWindowById(2)
      await other?.hide()
      await other?.show()
    })
    await expect.poll(desktop.windows).toMatchObject([{ isShown: true }, { isShown: true }])
    await page.evaluate(async () => (await zuf.api.platform.getWindowById(2))?.hide())
  })

  it('comes to the front when the chat opens something in it', async () => {
    await page.evaluate(async () => (await zuf.api.platform.getWindowById(2))?.show())
    await expect.poll(desktop.typedInto).toBe((await desktop.windows())[1]!.id)
    await page.evaluate(() => zuf.api.im.openShare('{"functionCode":""}' as never))
    await expect.poll(desktop.typedInto).toBe((await first()).id)
    await page.evaluate(async () => (await zuf.api.platform.getWindowById(2))?.hide())
  })

  it('keeps a window that starts hidden out of sight, also from a window manager that is late to take it', async () => {
    vi.stubEnv('DISPLAY', desktop.display)
    const [own, program] = await Promise.all([openDisplay(), openDisplay()])
    vi.unstubAllEnvs()
    onTestFinished(() => [own, program].forEach(({ client }) => client.terminate()))
    const { client, root } = program
    const name = await program.atom('WM_NAME')
    const type = await program.atom('STRING')
    async function open(title: string) {
      const id = client.AllocID()
      client.CreateWindow(id, root, 0, 0, 99, 99, 0, 0, 0, 0, { eventMask: 0 })
      client.ChangeProperty(0, id, name, type, 8, title)
      await program.readNumbers(id, 'WM_NAME')
      return id
    }
    const seen = (title: string) =>
      desktop.use('search', '--onlyvisible', '--name', title).catch(() => '')

    const frame = await open('taken')
    await desktop.use('windowmap', '--sync', frame)
    const cage = await createCage(own, (await createHiding(own)).hide)
    // A window manager that is quick has made a window of its own for the frame by then.
    const isOwn = (window: number) => program.ownerOf(window) === program.ownerOf(frame)
    const caught = cage.next((window) => window !== frame && isOwn(window))
    const hidden = await open('hidden')
    await desktop.use('windowreparent', hidden, frame)
    await desktop.use('windowmap', hidden)
    expect(await caught).toBe(hidden)
    await expect.poll(() => seen('taken')).not.toBe('')
    await expect.poll(() => seen('hidden')).toBe('')

    // A window manager that lets go of it clears this, and the engine would draw for nobody.
    const states = () => program.readNumbers(hidden, '_NET_WM_STATE')
    const known = await states()
    client.ChangeProperty(0, hidden, await program.atom('_NET_WM_STATE'), type, 32, [])
    await expect.poll(states).toEqual(known)
    expect(known).toEqual([await program.atom('_NET_WM_STATE_HIDDEN')])
  })

  it('shows a notice on top in the corner, and leaves the keyboard with the main window', async () => {
    await desktop.use('mousemove', 800, 70, 'click', 1)
    await page.waitForFunction(() => document.hasFocus())
    await terminal.control('notice', { title: '系统维护' })
    const corner = { x: 1230, y: 615 }
    await expect
      .poll(desktop.windows)
      .toMatchObject([{}, { ...corner, states: ['ABOVE'], width: 360, isShown: true }])
    await desktop.use('key', 'End')
    await expect.poll(() => page.evaluate('released')).toBe('End')

    const popup = await terminal.page('messageNotifyWindow')
    const { x, y } = (await (await popup.$('[title="关闭"]'))!.boundingBox())!
    await desktop.use('mousemove', corner.x + x + 8, corner.y + y + 8, 'click', 1)
    await expect.poll(desktop.windows).toHaveLength(1)
  })

  it('shows what has happened also when it is covered or minimised, and leaves the keyboard where it was', async () => {
    await page.evaluate(async () => (await zuf.api.platform.getWindowById(2))?.show())
    const { id, x, y } = (await desktop.windows())[1]!
    await expect.poll(desktop.typedInto).toBe(id)
    await page.evaluate(`pointed = 0; addEventListener('mousemove', () => pointed++)`)
    const isSeen = async () => {
      for (const across of [200, 210]) await desktop.use('mousemove', x + across, y + 200)
      return Number(await page.evaluate('pointed')) > 0
    }
    expect(await isSeen()).toBe(false)
    await page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.moveTop())
    await expect.poll(isSeen).toBe(true)
    expect(await desktop.typedInto()).toBe(id)

    await page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.minimize())
    await expect.poll(first).toMatchObject({ isShown: false })
    await terminal.control('signout', { loginName: '13800000001' })
    await expect.poll(first).toMatchObject({ isShown: true })
    expect(await terminal.text(page)).toContain('当前用户已在其他设备登录')
    expect(await desktop.typedInto()).toBe(id)
    await desktop.use('windowactivate', '--sync', (await first()).id)
    await page.waitForFunction(() => document.hasFocus())
  })
})
