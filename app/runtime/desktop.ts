import { startShell } from '@/shell/index'
import type { Shell, ShellOptions } from '@/shell/types'
import guestScript from '../bootstrap/guest?script'
import windowScript from '../bootstrap/window?script'
import { runtimePagesFolder } from '../programs'
import { collectParcel } from './bridge/parcels'
import { START_DATA, type StartData } from './bridge/protocol'
import { describeServices } from './core'
import { downloadsFolder } from './folders'
import { cookieHosts } from './sites'
import { workFolder } from './workFolder'

let announce: (shell: Promise<Shell>) => void
const ready = new Promise<Shell>((resolve) => (announce = resolve))

/** The desktop shell, once it is up. */
export const desktop = () => ready

let launched: ShellOptions['onLaunch']

/** Once the engine is launched the process waits for it: whatever else a start must do costs nothing then. */
export const onLaunch = (callback: typeof launched) => void (launched = callback)

/** What pages of the web that a tab shows take this browser for. */
const GUEST_USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/85.0.4183.121 Safari/537.36'

/** Servers write Beijing's times, and pages compare them with today and now, wherever the computer stands. */
const TIME_ZONE = 'Asia/Shanghai'

const passedOn = ['--remote-debugging-port=', '--headless']

/** Starts the shell. Its first half second passes while the services load. */
export function startDesktop(applicationFolder: string, onSaveFailure: (name: string) => void) {
  let version = ''

  async function launch() {
    const shell = await startShell({
      applicationFolder,
      runtimeFolder: runtimePagesFolder,
      userDataFolder: workFolder(),
      downloadsFolder,
      onLaunch: () => launched?.(),
      onSaveFailure,
      // Read for every new window, so it brings the services as they are then.
      get windowScript() {
        const data: StartData = {
          services: describeServices(),
          platform: process.platform,
          version,
        }
        return windowScript.replace(START_DATA, () => JSON.stringify(data))
      },
      guestScript,
      answerSync: (path, _, window) => collectParcel(window.id, path),
      cookieHosts: cookieHosts(),
      timeZone: TIME_ZONE,
      guestUserAgent: GUEST_USER_AGENT,
      switches: process.argv.filter((text) => passedOn.some((start) => text.startsWith(start))),
    })
    version = shell.version
    return shell
  }
  const starting = launch()
  // No window can tell why the shell has not started, and only the user can mend it.
  starting.catch((error: Error) => {
    console.error(error.message)
    process.exit(1)
  })
  announce(starting)
}
