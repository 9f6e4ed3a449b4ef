import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Services } from '@/contract/services'
import type { ApplicationConfig, PluginEntry } from './configuration'
import { startDesktop } from './desktop'
import type { RouteEntry } from './routes'

let loaded: ReturnType<typeof loadRuntime> | undefined

/** The services load while the shell is starting; both are needed only once a process. */
async function loadRuntime(applicationFolder: string) {
  startDesktop(applicationFolder)
  const [core, bus, lifecycle, services, guests, control] = await Promise.all([
    import('./core'),
    import('./bus'),
    import('./windows/lifecycle'),
    import('./services'),
    import('./bridge/guests'),
    import('./control'),
  ])
  services.attachServices()
  void lifecycle.followLifeCycle()
  void guests.connectGuests()
  control.takeOrders()

  bus.bind('reCreateApplication', () => {
    void core.zuf.logger.log(`reCreateApplication: [${applicationFolder}]`)
    void start(applicationFolder, 'config.prod')
  })
  bus.bind('open', ({ id, params }) => void core.zuf.navigate(id, params))
  return core
}

/** Starts the application that lies in a folder and opens its first windows. */
export async function start(applicationFolder: string, configFileName = 'config') {
  const folder = resolve(applicationFolder)
  process.env.APP_PATH = folder
  const runtime = await (loaded ??= loadRuntime(folder))

  const path = ['.ts', '.js']
    .map((extension) => join(folder, configFileName + extension))
    .find(existsSync)
  if (!path) return runtime.zuf.logger.log(`[${folder}]应用无配置文件，无法启动`)

  const { default: config } = (await import(pathToFileURL(path).href)) as {
    default: ApplicationConfig
  }
  for (const entry of config.routes) runtime.zuf.route(prepare(entry, folder))
  for (const plugin of config.plugins) attachPlugin(plugin, runtime)
  await runtime.zuf.start()
}

/** A path without a scheme names a folder of the application, whose `index` page is meant. */
export function prepare(entry: RouteEntry, folder: string): RouteEntry {
  const { icon, ...options } = entry.options ?? {}
  const hasScheme = /^[a-z][a-z\d+.-]*:/i.test(entry.path)
  return {
    ...entry,
    path: hasScheme ? entry.path : pathToFileURL(join(folder, entry.path, 'index.html')).href,
    options:
      icon && process.platform === 'linux'
        ? { ...options, icon: join(folder, 'dist', icon) }
        : options,
  }
}

type LoadedRuntime = Awaited<NonNullable<typeof loaded>>

function attachPlugin({ id, module }: PluginEntry, { attach, zuf }: LoadedRuntime) {
  module.bootstrap?.()
  const service = id === 'platform' ? { ...zuf.platform, ...module } : module
  attach(id, service as Partial<Services[typeof id]>)
}
