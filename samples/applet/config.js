// An application of its own on the runtime: one mini-program, in a phone and as a desklet.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'

const find = (path) => fileURLToPath(new URL(path, import.meta.url))

let backend

/** The local back end has an address and a socket that echo. It ends with this process. */
async function startBackend() {
  const words = [find('../../.cache/programs/backend.js'), '--json', '--securities', '100']
  const child = spawn(process.execPath, words, { stdio: ['ignore', 'pipe', 'inherit', 'ipc'] })
  const [line] = await once(createInterface({ input: child.stdout }), 'line')
  return JSON.parse(line).url
}

const phone = { width: 375, height: 667 }

export default {
  name: 'applet-sample',
  icon: '',
  version: '0.0.1',
  description: 'Shows what the runtime does for mini-programs',
  runtime: { version: '1.0.0' },
  routes: [
    { id: 'home', home: true, path: 'zuf://pages/index', options: { width: 900, height: 760 } },
    { id: 'phone', path: 'zuf://zuf-runtime/applet', options: phone },
    { id: 'desklet', type: 'desklet', path: 'miniapp', options: phone },
    { id: 'tabs', path: 'zuf://zuf-runtime/page-with-tabs', options: { width: 900, height: 600 } },
  ],
  plugins: [
    {
      id: 'sample',
      module: {
        folder: find('miniapp'),
        getBackend: () => (backend ??= startBackend()),
      },
    },
  ],
}
