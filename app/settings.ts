import { readFileSync } from 'node:fs'
import { type InstallationSettings, pageSettingsOf } from '@/contract/settings'
import { parseFile } from './jsonFile'
import { completeSettings } from './settingsFile'

let current: InstallationSettings | undefined

/** The installation's settings: the local back end's values under those of the settings file. */
export function settings(): InstallationSettings {
  return (current ??= readSettings(process.env.DEVUZUD_SETTINGS))
}

export const pageSettings = () => pageSettingsOf(settings())

function readSettings(path: string | undefined): InstallationSettings {
  try {
    return completeSettings(path ? parseFile(readFileSync(path)) : {})
  } catch (error) {
    // With other servers than those meant nobody could sign in, and only the file's author can mend it.
    console.error(`The settings file ${path} cannot be used: ${(error as Error).message}`)
    process.exit(1)
  }
}
