/*
 * Runs the terminal on an X desktop under each window manager that the machine has, and checks
 * from outside how its windows behave there. Actions come from the page or from desktop commands,
 * while the results are mostly read from the desktop's own list of windows, where position, states
 * and focus change late and are therefore polled. The tests of one manager share a desktop and a
 * terminal and run in order: the second signs in, and those after it rely on the maximised main
 * window.
 */
import { spawnSync } from 'node:child_process'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startDesktop, type Desktop } from '../support/desktop'
import { startTerminal, type Terminal } from '../support/terminal'

/** The window managers of GNOME and KDE, with what tells whether one can be had: newer ones of GNOME know no X11. */
const managers = [
  ['mutter', 'mutter --x11 --version'],
  ['kwin_x11', 'command -v kwin_x11'],
] as const

/**
 * The place that the main window is expected to take once signed in, and to take again after it
 * was minimised.
 */
const whole = { x: 0, y: 0, width: 1600, height: 900 }

/**
 * Synchronous because `runIf` needs its answer while the tests are being collected. A trial that
 * cannot be run has a null status and so counts as a no.
 */
const canRun = (trial: string) =>
  process.platform === 'linux' && spawnSync(trial, { shell: true }).status === 0

for (const [manager, trial] of managers)
  describe.runIf(canRun(trial))(`under ${manager}`, () => {
    let desktop: Desktop
    let terminal: Terminal
    let page: Page

    const ownWindows = async () =>
      (await desktop.use('search', '--onlyvisible', '--class', 'Devuzud')).trim().split('\n')

    beforeAll(async () => {
      desktop = await startDesktop(manager)
      terminal = await startTerminal({ display: desktop.display })
      page = await terminal.page('index')
    })

    // The optional calls cover a start that failed half way. The terminal goes first, since its
    // windows live on that desktop.
    afterAll(async () => {
      await terminal?.stop()
      desktop?.stop()
    })

    it('begins with the sign-in window alone', async () => {
      // Waits for the other pages to exist before counting; otherwise a window that shows itself
      // late would escape the check.
      for (const name of ['newWindow', 'imWindow', 'messageNotifyWindow'] as const)
        await terminal.page(name)
      await expect.poll(desktop.windows).toMatchObject([{ width: 800, height: 480 }])
      expect(await ownWindows()).toHaveLength(1)
    })

    it('comes back from the task bar as large as it was', async () => {
      await terminal.signIn()
      // Until it has loaded, the window takes no clicks.
      await page.waitForFunction(() => document.body.innerText.includes('贵州茅台'))
      await expect.poll(desktop.first).toMatchObject(whole)
      await page.locator('header [title="最小化"]').click()
      await expect.poll(async () => (await desktop.first()).states).toContain('HIDDEN')
      // Activates the window by its id from the desktop's side, with no help from the page.
      await desktop.use('windowactivate', (await desktop.first()).id)
      await expect.poll(async () => (await desktop.first()).states).not.toContain('HIDDEN')
      await expect.poll(desktop.first).toMatchObject(whole)
      expect((await desktop.first()).states).toContain('MAXIMIZED_VERT')
    })

    it('shows a hidden window again where it was, and its page has gone on', async () => {
      const other = await terminal.page('newWindow')
      // Window 2 is `newWindow`, steered here from the main page. `way` is handed over as an
      // argument because the function cannot see outer variables inside the page.
      const turn = (way: 'show' | 'hide') =>
        page.evaluate(async (way) => (await zuf.api.platform.getWindowById(2))?.[way](), way)
      const second = async () => (await desktop.windows())[1]!

      await turn('show')
      await expect.poll(second).toMatchObject({ isShown: true })
      await expect.poll(desktop.typedInto).toBe((await second()).id)
      const { x, y, width, height } = await second()
      const place = { x: x - 60, y: y + 20, width, height }
      // Pulls the title bar at the point 300, 12 by -60 and 20. A window at 400, 200 would thus
      // have to end at 340, 220 with its size unchanged.
      await desktop.pull(other, second, [300, 12], [-60, 20], place)

      // Given as a string, so `turns` becomes a global of the page that later calls can read.
      await other.evaluate(`turns = 0; setInterval(() => turns++, 10)`)
      await turn('hide')
      await expect.poll(ownWindows).toHaveLength(1)
      await expect.poll(() => other.evaluate('document.visibilityState')).toBe('hidden')
      // Read only after the page reports itself hidden, so a higher count afterwards proves that
      // its timers go on in that state.
      const before = Number(await other.evaluate('turns'))
      await expect.poll(() => other.evaluate('turns')).toBeGreaterThan(before)

      await turn('show')
      await expect.poll(second).toMatchObject({ isShown: true, ...place })
      await expect.poll(() => other.evaluate('document.visibilityState')).toBe('visible')

      // As by a key or button of the desktop's own, of which no page hears.
      await desktop.use('windowmove', (await second()).id, 150, 120)
      await expect.poll(second).toMatchObject({ x: 150, y: 120 })
      await turn('hide')
      await expect.poll(ownWindows).toHaveLength(1)
      await turn('show')
      await expect.poll(second).toMatchObject({ isShown: true, x: 150, y: 120, width, height })
      // Leaves the window hidden again, so that the following tests meet the main window alone.
      await turn('hide')
      await expect.poll(ownWindows).toHaveLength(1)
    })

    it('keeps each question for a file before it, with the keyboard', async () => {
      for (const _ of ['the first', 'the second']) {
        // Not awaited yet, because the promise settles only when the dialog is closed by the
        // Escape below.
        const answer = page.evaluate(() => zuf.api.platform.showDialog({ type: 'save' }))
        await expect.poll(desktop.question).toBeTruthy()
        const { id } = (await desktop.question())!
        await expect.poll(desktop.typedInto).toBe(id)
        // Clicks at the corner, on the main window behind the dialog. The dialog must nevertheless
        // stay on top and keep the keyboard.
        await desktop.use('mousemove', 5, 5, 'click', 1)
        await expect.poll(desktop.top).toBe(id)
        await expect.poll(desktop.typedInto).toBe(id)
        await desktop.use('key', 'Escape')
        expect(await answer).toMatchObject({ canceled: true })
      }
    })

    it('keeps its own title bar alone, also when the engine changes its mind about it', async () => {
      const { id } = await desktop.first()
      const told = await desktop.follow(id, '_MOTIF_WM_HINTS')
      // Writes a 1 in the third place. The third line that is told must have it back at 0, with
      // the window still filling its place.
      await desktop.write(id, '_MOTIF_WM_HINTS', [2, 0, 1, 0, 0])
      // How it was, how the engine wants it, and how it stays.
      await expect.poll(() => told().trim().split('\n')).toHaveLength(3)
      expect(told().trim()).toMatch(/= 0x2, 0x0, 0x0, 0x0, 0x0$/)
      await expect.poll(desktop.first).toMatchObject(whole)
    })

    it('comes forward to tell what has happened, and leaves the keyboard to another program', async () => {
      // Desktops are counted from 0, so this moves to the second one, away from the terminal's
      // window.
      await desktop.use('set_num_desktops', 2, 'set_desktop', 1)
      const heard = await desktop.watch('xev', '-event', 'keyboard')
      // Takes the last window of the list as the one that `xev` has just opened.
      const editor = (await desktop.windows()).at(-1)!.id
      await desktop.use('windowactivate', '--sync', editor)
      await page.evaluate(async () => (await zuf.api.platform.getWindowById(zuf.id))?.minimize())
      await expect.poll(async () => (await desktop.first()).states).toContain('HIDDEN')
      await terminal.control('signout', { loginName: '13800000001' })
      await expect.poll(async () => (await desktop.first()).states).not.toContain('HIDDEN')
      await expect.poll(desktop.top).toBe((await desktop.first()).id)
      // Still 1: the window came to the desktop in use instead of switching back to its own.
      expect(Number(await desktop.use('get_desktop'))).toBe(1)
      await desktop.use('key', 'a')
      await expect.poll(heard).toContain('keysym 0x61, a')
    })
  })
