import { accessSync, constants, readFileSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const { env, platform } = process

/** Where each system keeps the engines that can draw the windows; the first that exists is taken. */
const usualPaths: Partial<Record<NodeJS.Platform, string[]>> = {
  // Behind Debian's /usr/bin/chromium stands a shell script that costs a tenth of a second.
  linux: [
    '/usr/lib/chromium/chromium',
    '/usr/lib64/chromium-browser/chromium-browser',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
  ],
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ],
  win32: [env.LOCALAPPDATA, env.PROGRAMFILES, env['PROGRAMFILES(X86)']]
    .filter((folder) => folder !== undefined)
    .flatMap((folder) => [
      join(folder, 'Google\\Chrome\\Application\\chrome.exe'),
      join(folder, 'Microsoft\\Edge\\Application\\msedge.exe'),
      join(folder, 'Chromium\\Application\\chrome.exe'),
    ]),
}

const commands = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'chrome',
  'msedge',
]

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function* candidates() {
  yield* usualPaths[platform] ?? []
  const ending = platform === 'win32' ? '.exe' : ''
  for (const command of commands)
    for (const folder of (env.PATH ?? '').split(delimiter))
      if (folder) yield join(folder, command + ending)
}

/** Ubuntu's own Chromium. The system shuts it in: any other engine is better. */
const SNAP = '/snap/bin/chromium'

/** No program is this short, but any script that starts one. */
const LONGEST_SCRIPT = 10_000

/** The name of the snap that a program belongs to or leads to, such as Ubuntu's /usr/bin/chromium-browser. */
export function snapOf(program: string) {
  const isScript = statSync(program).size < LONGEST_SCRIPT
  const text = isScript ? readFileSync(program, 'utf8') : ''
  return /\/snap\/bin\/([\w-]+)/.exec(program + text)?.[1]
}

/** The program that draws the windows. The environment variable DEVUZUD_BROWSER names another one. */
export function findEngine(): string {
  if (env.DEVUZUD_BROWSER) {
    if (isProgram(env.DEVUZUD_BROWSER)) return env.DEVUZUD_BROWSER
    throw new Error(`DEVUZUD_BROWSER names no program: ${env.DEVUZUD_BROWSER}`)
  }
  for (const path of candidates()) if (isProgram(path) && !snapOf(path)) return path
  if (isProgram(SNAP)) return SNAP
  throw new Error('No browser engine found: install Chromium, Google Chrome or Microsoft Edge.')
}
