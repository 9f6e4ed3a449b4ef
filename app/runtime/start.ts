import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { findConfig, type LoadConfig, type PluginEntry, type RouteEntry } from './configuration'
import { startDesktop } from './desktop'
import { claimUserData } from './instance'

type LoadedRuntime = typeof import('./parts')

let loaded: Promise<LoadedRuntime> | undefined

/** The services load while the shell is starting; both are needed only once a process. */
async function loadRuntime(applicationFolder: string, loadConfig: LoadConfig) {
  if (!(await claimUserData(() => void loaded?.then((running) => running.activate())))) {
    console.log('Devuzud is running already.')
    process.exit(0)
  }
  startDesktop(applicationFolder, (name) => runtime.trigger('download/failed', name))
  const runtime = await import('./parts')
  runtime.attachServices()
  runtime.endOnSignals()
  void runtime.followLifeCycle()
  void runtime.offerFileQuestions()
  void runtime.connectGuests()
  runtime.takeOrders()

  runtime.bind('reCreateApplication', () => {
    void runtime.zuf.logger.log(`reCreateApplication: [${applicationFolder}]`)
    void start(applicationFolder, 'config.prod', loadConfig)
  })
  runtime.bind('open', ({ id, params }) => void runtime.zuf.navigate(id, params))
  return runtime
}

/** Starts the application that lies in a folder and opens its first windows. The terminal brings its own configuration. */
export async function start(
  applicationFolder: string,
  configFileName = 'config',
  ownConfig?: LoadConfig,
) {
  const folder = resolve(applicationFolder)
  process.env.APP_PATH = folder
  const loadConfig = ownConfig ?? findConfig(folder, configFileName)
  // Before the shell, which cannot start without showing a window.
  if (!loadConfig)
    return (await import('./logger')).logger.log(`[${folder}]应用无配置文件，无法启动`)

  const runtime = await (loaded ??= loadRuntime(folder, loadConfig))
  const { default: config } = await loadConfig()
  for (const entry of config.routes) runtime.zuf.route(prepare(entry, folder))
  for (const plugin of config.plugins) attachPlugin(plugin, runtime)
  await runtime.zuf.start()
}

export function failStart(error: unknown) {
  console.error(error)
  process.exit(1)
}

/** A path without a scheme names a folder of the application, whose `index` page is meant. */
export function prepare(entry: RouteEntry, folder: string): RouteEntry {
  const { icon, ...options } = entry.options ?? {}
  const hasScheme = /^[a-z][a-z\d+.-]*:/i.test(entry.path)
  // A mini-program is its folder, and has no page.
  const local =
    entry.type === 'desklet'
      ? `file://${join(folder, entry.path)}`
      : pathToFileURL(join(folder, entry.path, 'index.html')).href
  return {
    ...entry,
    path: hasScheme ? entry.path : local,
    options:
      icon && process.platform === 'linux'
        ? { ...options, icon: join(folder, 'dist', icon) }
        : options,
  }
}

function attachPlugin({ id, module }: PluginEntry, { attach, zuf }: LoadedRuntime) {
  module.bootstrap?.()
  if (id === 'platform') attach(id, { ...zuf.platform, ...module })
  else attach(id, module)
}
