import { spawn } from 'node:child_process'
import { statfsSync } from 'node:fs'
import type { Readable, Writable } from 'node:stream'
import { BLANK_HOST } from '../requests/address'
import type { ShellOptions } from '../types'
import { characterSet } from './characterSet'
import { connect, type Connection } from './connection'
import { findEngine } from './find'
import { noteProcess, waitForFormer } from './former'
import { prepareProfile, profileIn } from './profile'
import { temporaryFolder } from './temporaryFolder'

const switches = [
  '--remote-debugging-pipe',
  // Nothing but the application: no first-run pages, bubbles, updates or requests of the engine's own.
  '--no-first-run',
  '--no-default-browser-check',
  '--no-service-autorun',
  '--disable-background-networking',
  '--disable-breakpad',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-domain-reliability',
  '--disable-extensions',
  '--disable-quic',
  '--disable-search-engine-choice-screen',
  '--disable-sync',
  '--hide-crash-restore-bubble',
  // Without this the engine warns across the top of each window of the switches that it is given here.
  '--test-type',
  '--metrics-recording-only',
  '--password-store=basic',
  '--use-mock-keychain',
  // The engine gets no answer where it would ask all the same.
  '--component-updater=url-source=http://127.0.0.1:9/',
  '--gaia-url=http://127.0.0.1:9/',
  // One process less to start.
  '--enable-features=NetworkServiceInProcess2',
  // Hidden and covered windows keep working.
  '--disable-backgrounding-occluded-windows',
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  // A window that waits hidden has keys as soon as it is shown: until its first picture, the engine would drop them.
  '--allow-pre-commit-input',
  // Pages draw with the processor, three-dimensional charts included.
  '--disable-gpu',
  '--enable-unsafe-swiftshader',
  '--wm-window-animations-disabled',
  // Foreign pages inside a window get a process of their own.
  '--site-per-process',
  '--autoplay-policy=no-user-gesture-required',
]

const disabledFeatures = [
  // Loopback servers must be reachable from pages.
  'LocalNetworkAccessChecks',
  'LocalNetworkAccessChecksWebSockets',
  // A process kept in reserve would start beside the first window's own, and hold that one up.
  'SpareRendererForSitePerProcess',
  // The rest would offer things that no terminal has.
  'AutofillServerCommunication',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'Translate',
]

export interface Engine {
  /** The folder of the engine's files. */
  profile: string
  connection: Connection
  headless: boolean
  pid?: number
  /** Resolves when the process has ended. */
  ended: Promise<void>
  kill(): void
}

const hasDisplay = () =>
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)

/** Containers have little shared memory, and the engine dies when it runs out. */
const hasSharedMemory = () => {
  if (process.platform !== 'linux') return true
  try {
    const { bavail, bsize } = statfsSync('/dev/shm')
    return bavail * bsize > 2 ** 30
  } catch {
    return false
  }
}

export async function launchEngine(options: ShellOptions, gate: string): Promise<Engine> {
  const { userDataFolder, switches: extra = [], cookieHosts = [], timeZone } = options
  const asked = extra.some((text) => text.startsWith('--headless'))
  const headless = asked || !hasDisplay()
  if (headless && !asked) console.log('No display: windows are drawn in memory only.')

  const program = findEngine()
  const profile = profileIn(userDataFolder, program)
  await waitForFormer(profile)
  prepareProfile(profile, cookieHosts)
  const child = spawn(
    program,
    [
      ...switches,
      `--disable-features=${disabledFeatures.join()}`,
      `--user-data-dir=${profile}`,
      // Some systems would get the cache in another place, out of reach of what empties it.
      `--disk-cache-dir=${profile}`,
      `--proxy-server=${gate}`,
      // The application's own addresses are answered by this process or not at all, never by a server on some port.
      `--host-resolver-rules=MAP ${BLANK_HOST} ${new URL(gate).host},MAP *.zuf.localhost ~NOTFOUND`,
      ...(headless ? ['--headless=new', '--screen-info={1600x900}', '--hide-scrollbars'] : []),
      // Wayland lets no program place its windows or take their frames away; its X11 layer does.
      ...(!headless && process.env.DISPLAY ? ['--ozone-platform=x11'] : []),
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...(hasSharedMemory() ? [] : ['--disable-dev-shm-usage']),
      ...extra.filter((text) => !text.startsWith('--headless')),
      `--app=http://${BLANK_HOST}/`,
    ],
    {
      env: {
        ...process.env,
        ...characterSet(),
        ...temporaryFolder(),
        ...(timeZone && { TZ: timeZone }),
      },
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
      // Ctrl+C in a terminal reaches the whole group of processes, and pages have something to save first.
      detached: process.platform !== 'win32',
    },
  )
  noteProcess(profile, child.pid)
  const ended = new Promise<void>((resolve) => {
    child.once('exit', () => resolve())
    child.once('error', () => resolve())
  })
  return {
    profile,
    connection: connect(child.stdio[3] as Writable, child.stdio[4] as Readable),
    headless,
    pid: child.pid,
    ended,
    kill: () => void child.kill('SIGKILL'),
  }
}
