import { readFileSync } from 'node:fs'
import { type InstallationSettings, localSettings, pageSettingsOf } from '@/contract/settings'

let current: InstallationSettings | undefined

/** The installation's settings: the local back end's values under those of the settings file. */
export function settings(): InstallationSettings {
  return (current ??= { ...localSettings, ...readSettingsFile(process.env.DEVUZUD_SETTINGS) })
}

export const pageSettings = () => pageSettingsOf(settings())

function readSettingsFile(path: string | undefined): Partial<InstallationSettings> {
  return path ? (JSON.parse(readFileSync(path, 'utf8')) as Partial<InstallationSettings>) : {}
}
