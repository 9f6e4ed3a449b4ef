import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Page, Point } from 'puppeteer-core'
import { expect, vi } from 'vitest'
import { readScreen } from './screen'

export type Desktop = Awaited<ReturnType<typeof startDesktop>>

/** The window managers that a screen can have, and how they start there. */
const managers = { openbox: [], mutter: ['--x11'], kwin_x11: [] }

/** Its window manager by itself has another setting than in GNOME, where a question is part of the window that asks. */
const asOnGnome = '[org/gnome/mutter]\nattach-modal-dialogs=true\n'

/** A screen in memory with a window manager, and the means to look at it and work it as a user would. */
export async function startDesktop(name: keyof typeof managers = 'openbox') {
  // The server picks a free number and tells it.
  const memory = mkdtempSync(join(tmpdir(), 'screen-'))
  const screen = ['-screen', '0', '1600x900x24', '-fbdir', memory]
  const server = spawn('Xvfb', ['-displayfd', '1', ...screen, '-noreset'])
  const display = `:${String(await once(server.stdout, 'data')).trim()}`
  const env = { ...process.env, DISPLAY: display }
  // Settings and a session of its own: those of whoever runs this would change what it does.
  const own = {
    HOME: memory,
    XDG_CONFIG_HOME: memory,
    DBUS_SESSION_BUS_ADDRESS: 'disabled:',
    GSETTINGS_BACKEND: 'keyfile',
  }
  const settings = join(memory, 'glib-2.0/settings')
  mkdirSync(settings, { recursive: true })
  writeFileSync(join(settings, 'keyfile'), asOnGnome)
  const manager = spawn(name, managers[name], { env: { ...env, ...own }, stdio: 'ignore' })
  function stop() {
    // It would write its settings as it ends.
    manager.kill('SIGKILL')
    server.kill()
    rmSync(memory, { recursive: true, force: true })
  }
  process.once('exit', stop)

  const run = async (program: string, ...args: (string | number)[]) =>
    (await promisify(execFile)(program, args.map(String), { env })).stdout
  const idsIn = (text: string) => text.match(/0x[\da-f]+/g) ?? []
  await vi.waitFor(() => run('xdotool', 'get_num_desktops'))

  async function describe(id: string) {
    const [facts, icon, geometry] = await Promise.all([
      run('xprop', '-id', id, 'WM_CLASS', '_NET_WM_STATE', '_NET_FRAME_EXTENTS'),
      run('xprop', '-id', id, '-len', 4, '-f', '_NET_WM_ICON', '32c', '_NET_WM_ICON'),
      run('xwininfo', '-id', id),
    ])
    const number = (label: string) => Number(new RegExp(`${label}: +(-?\\d+)`).exec(geometry)?.[1])
    return {
      id,
      class: /^WM_CLASS.*"(.*)"$/m.exec(facts)?.[1],
      states: [...facts.matchAll(/_NET_WM_STATE_(\w+)/g)].map(([, name]) => name),
      iconSize: Number(/\d+$/m.exec(icon)?.[0]),
      hasFrame: !facts.includes('= 0, 0, 0, 0'),
      x: number('Absolute upper-left X'),
      y: number('Absolute upper-left Y'),
      width: number('Width'),
      height: number('Height'),
      isShown: geometry.includes('IsViewable'),
    }
  }

  /** Starts another program on this screen; answers what it has told by then. */
  async function watch(program: string, ...args: string[]) {
    const child = spawn(program, args, { env })
    let told = ''
    child.stdout.on('data', (text) => (told += text))
    await once(child.stdout, 'data')
    return () => told
  }

  const windowsIn = async (list: string) => idsIn(await run('xprop', '-root', list))
  /** One that closes meanwhile is none any more. */
  const windows = async () =>
    (
      await Promise.all(
        (await windowsIn('_NET_CLIENT_LIST')).map((id) => describe(id).catch(() => [])),
      )
    ).flat()

  const use = (...words: (string | number)[]) => run('xdotool', ...words)

  return {
    display,
    stop,
    watch,
    /** Answers what a property of a window has been from now on: the spy begins with what it is. */
    follow: (id: string, property: string) => watch('xprop', '-spy', '-id', id, property),
    /** Writes a property of a window, as another program might. */
    write: (id: string, property: string, numbers: number[]) =>
      run('xprop', '-id', id, '-f', property, '32c', '-set', property, numbers.join()),
    /** All that the screen shows now. */
    look: () => readScreen(join(memory, 'Xvfb_screen0')),
    /** The mouse and the keyboard. */
    use,
    /** Pulls from a point of a page's window, and lets go once the window stands as wanted. */
    async pull(
      page: Page,
      window: () => Promise<Point>,
      from: [number, number],
      by: [number, number],
      wanted: object,
    ) {
      const { x, y } = await window()
      const released = await page.evaluateHandle(() => ({
        done: new Promise((resolve) => addEventListener('mouseup', resolve)),
      }))
      await use('mousemove', x + from[0], y + from[1], 'mousedown', 1)
      await use('mousemove_relative', '--', ...by)
      await expect.poll(window).toMatchObject(wanted)
      await use('mouseup', 1)
      // By the time of this answer the shell has heard of it too.
      await released.evaluate(({ done }) => done.then(() => zuf.getMainWindowID()))
    },
    /** The windows that are managed, the oldest first. */
    windows,
    first: async () => (await windows())[0]!,
    /** The window that hears the keyboard. */
    typedInto: async () => `0x${Number(await run('xdotool', 'getactivewindow')).toString(16)}`,
    /** The window that is before all others. */
    top: async () => (await windowsIn('_NET_CLIENT_LIST_STACKING')).at(-1),
    /** The window of another program in which the terminal asks for a file. */
    question: async () =>
      (await windows()).find(({ isShown, states }) => isShown && states.includes('MODAL')),
  }
}
