import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { PluginServices, Services } from '@/contract/services'
import type { TabPlatform } from '@/contract/services/platform'
import type { WindowOptions } from '@/contract/window'

/** One window that the runtime can open. */
export interface RouteEntry {
  id: string
  /** The start window. */
  home?: boolean
  /** A `zuf://` address, any other address, or a folder of the application. */
  path: string
  type?: 'applet' | 'desklet'
  options?: WindowOptions
}

interface PluginModules extends PluginServices {
  /** Laid over the runtime's own. */
  platform: TabPlatform
}

/** A service of the application, with every member that its interface promises. */
export type PluginEntry = {
  [K in keyof PluginModules & keyof Services]: {
    id: K
    module: PluginModules[K] & { bootstrap?(): unknown }
  }
}[keyof PluginModules & keyof Services]

/** What an application is made of. */
export interface ApplicationConfig {
  name: string
  icon: string
  version: string
  description: string
  runtime: { version: string }
  routes: RouteEntry[]
  plugins: PluginEntry[]
}

/** Brings the configuration of an application. */
export type LoadConfig = () => Promise<{ default: ApplicationConfig }>

export const findConfigFile = (folder: string, name = 'config') =>
  ['.js', '.mjs', '.ts'].map((extension) => resolve(folder, name + extension)).find(existsSync)

export function findConfig(folder: string, name?: string): LoadConfig | undefined {
  const path = findConfigFile(folder, name)
  return path ? () => import(pathToFileURL(path).href) : undefined
}
