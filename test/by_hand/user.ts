import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import {
  chownSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { expect, onTestFinished, vi } from 'vitest'
import { startBackend } from '@/backend'
import { controlAddress } from '@/backend/control/key'
import type { LoggedCall } from '@/backend/control/trouble'
import { findEngine } from '@/shell/engine/find'
import { startDesktop } from '../support/desktop'
import { amountOf, pictureOf } from '../support/screen'

const root = fileURLToPath(new URL('../..', import.meta.url))

const program = join(root, '.cache/programs/main.js')

/**
 * Tests that are root give the terminal to "nobody", who has this number everywhere: an ordinary user, with the
 * engine's sandbox on. Some containers allow no sandbox, or keep the program where root alone may read.
 */
function chooseUser() {
  if (process.getuid?.() !== 0) return undefined
  const nobody = { uid: 65_534, gid: 65_534 }
  const trial = ['--map-root-user', process.execPath, '--check', program]
  if (spawnSync('unshare', trial, nobody).status === 0) return nobody
  console.log('Here the terminal runs as root, without the sandbox.')
  return undefined
}

/** A busy machine may take long for anything. */
const patience = { timeout: 60_000, interval: 100 }

const until = (look: () => boolean | Promise<boolean>) => vi.waitUntil(look, patience)

export type User = Awaited<ReturnType<typeof startUser>>

/**
 * Somebody at a desktop of their own, who has the terminal as it is after an installation: nothing is attached to it,
 * so the hands are a mouse and a keyboard, and the eyes see the screen, the files and what the back end was asked.
 */
export async function startUser() {
  const [backend, desktop] = await Promise.all([
    startBackend({ speed: 0, securities: 600 }),
    startDesktop(),
  ])
  const home = mkdtempSync(join(tmpdir(), 'user-'))
  const settings = join(home, 'settings.json')
  const sites = { 4: { protocol: 'http', host: '127.0.0.1', port: backend.port } }
  writeFileSync(settings, JSON.stringify({ sites }))
  // The engine writes down whatever it asks for.
  const requests = join(home, 'requests.json')
  const engine = join(home, 'engine')
  const command = `exec '${findEngine()}' "$@" --log-net-log='${requests}'`
  writeFileSync(engine, `#!/bin/sh\n${command}\n`, { mode: 0o755 })
  // The one program of the system beside the engine: it would show a file.
  const opened = join(home, 'opened')
  const programs = join(home, 'programs')
  mkdirSync(programs)
  writeFileSync(join(programs, 'xdg-open'), `#!/bin/sh\necho "$1" >> '${opened}'\n`, {
    mode: 0o755,
  })
  const person = chooseUser()
  if (person) chownSync(home, person.uid, person.gid)

  let output = ''
  let lastAct = 0
  let ended: Promise<number | null> | undefined
  let end = () => {}

  const control = async <T>(name: string, fields: Record<string, string> = {}) =>
    (await (await fetch(controlAddress(backend.url, name, fields))).json()) as T

  /** What is asked from now on answers what is done now. */
  function act(...words: (string | number)[]) {
    lastAct = Date.now()
    return desktop.use(...words)
  }

  function start() {
    const child = spawn(process.execPath, [program], {
      ...person,
      cwd: home,
      env: {
        PATH: programs,
        DEVUZUD_BROWSER: engine,
        DEVUZUD_SETTINGS: settings,
        DISPLAY: desktop.display,
        HOME: home,
      },
    })
    for (const stream of [child.stdout, child.stderr])
      stream.on('data', (chunk: Buffer) => (output += chunk.toString()))
    ended = once(child, 'exit').then(([code]) => code as number | null)
    end = () => void child.kill('SIGKILL')
    lastAct = Date.now()
  }
  start()

  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') {
      const pictures = join(root, 'test/pictures')
      mkdirSync(pictures, { recursive: true })
      writeFileSync(join(pictures, `${task.name}.png`), pictureOf(desktop.look()))
      console.log(output.slice(-2000))
    }
    end()
    await ended
    desktop.stop()
    await backend.close()
    // The engine may still be writing.
    await vi.waitFor(() => rmSync(home, { recursive: true }), patience)
  })

  return {
    control,
    start,
    press: (...keys: string[]) => act('key', ...keys),
    type: (text: string) => act('type', text),
    click: (x: number, y: number, button = 1) => act('mousemove', x, y, 'click', button),

    /** Waits until the window that the engine has opened is the terminal's, which may be empty still. */
    seesTerminal: () =>
      until(() => desktop.use('search', '--class', '^Devuzud$').then(Boolean, () => false)),

    /** Waits until the window with this title has the keyboard. */
    seesWindow: (title: RegExp) =>
      until(async () =>
        title.test(await desktop.use('getactivewindow', 'getwindowname').catch(() => '')),
      ),

    /** Waits until so much of the screen has a colour. */
    sees: (colour: number, amount: number) =>
      until(() => amountOf(colour, desktop.look()) >= amount),

    /** Waits until the back end is asked for something, since the latest thing that the hands did. */
    asks: (path: string, text = '') =>
      until(async () =>
        (await control<LoggedCall[]>('log', { path })).some(
          ({ time, params }) => time >= lastAct && JSON.stringify(params).includes(text),
        ),
      ),

    /** Waits until there is a file among the downloads that passes a check. */
    finds: (name: RegExp, check: (content: Buffer) => void) =>
      vi.waitFor(() => {
        const folder = join(home, 'Downloads')
        const found = readdirSync(folder).find((each) => name.test(each))
        expect(found, `${name}`).toBeDefined()
        check(readFileSync(join(folder, found!)))
      }, patience),

    /** Waits until a file is shown whose address ends so. */
    opens: (ending: string) =>
      until(() => existsSync(opened) && readFileSync(opened, 'utf8').includes(`${ending}\n`)),

    /** Waits until the user's own storage holds a text. */
    keeps: (text: string) =>
      until(() => {
        const storage = join(home, '.config/Devuzud/2000001/storage.json')
        return existsSync(storage) && readFileSync(storage, 'utf8').includes(text)
      }),

    /** The hosts that the engine has asked for anything by its end, for a page or of its own accord. */
    askedHosts() {
      const addresses = readFileSync(requests, 'utf8').matchAll(/"url":"(\w+:\/\/[^"]+)"/g)
      return [...new Set(Array.from(addresses, ([, address]) => new URL(address!).hostname))]
    },

    /** Answers the exit code. */
    ended: () => ended,
  }
}
