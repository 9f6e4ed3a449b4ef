import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { vi } from 'vitest'
import { readScreen } from './screen'

export type Desktop = Awaited<ReturnType<typeof startDesktop>>

/** A screen in memory with a window manager, and the means to look at it and work it as a user would. */
export async function startDesktop() {
  // The server picks a free number and tells it.
  const memory = mkdtempSync(join(tmpdir(), 'screen-'))
  const screen = ['-screen', '0', '1600x900x24', '-fbdir', memory]
  const server = spawn('Xvfb', ['-displayfd', '1', ...screen, '-noreset'])
  const display = `:${String(await once(server.stdout, 'data')).trim()}`
  const env = { ...process.env, DISPLAY: display }
  const manager = spawn('openbox', { env, stdio: 'ignore' })
  function stop() {
    for (const child of [manager, server]) child.kill()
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

  /** Answers what a property of a window has been from now on: the spy begins with what it is. */
  async function follow(id: string, property: string) {
    const spy = spawn('xprop', ['-spy', '-id', id, property], { env })
    let told = ''
    spy.stdout.on('data', (text) => (told += text))
    await once(spy.stdout, 'data')
    return () => told
  }

  return {
    display,
    stop,
    follow,
    /** All that the screen shows now. */
    look: () => readScreen(join(memory, 'Xvfb_screen0')),
    /** The mouse and the keyboard. */
    use: (...words: (string | number)[]) => run('xdotool', ...words),
    /** The windows that are managed, the oldest first. One that closes meanwhile is none any more. */
    async windows() {
      const ids = idsIn(await run('xprop', '-root', '_NET_CLIENT_LIST'))
      return (await Promise.all(ids.map((id) => describe(id).catch(() => [])))).flat()
    },
  }
}
