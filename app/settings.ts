import { readFileSync } from 'node:fs'
import { type InstallationSettings, localSettings, pageSettingsOf } from '@/contract/settings'

let current: InstallationSettings | undefined

/** The installation's settings: the local back end's values under those of the settings file. */
export function settings(): InstallationSettings {
  return (current ??= { ...localSettings, ...readSettingsFile(process.env.DEVUZUD_SETTINGS) })
}

export const pageSettings = () => pageSettingsOf(settings())

/** They encrypt what the account service gets. */
const KEYS = ['bodyKey', 'bodyVector'] as const

function readSettingsFile(path: string | undefined): Partial<InstallationSettings> {
  if (!path) return {}
  try {
    const own = JSON.parse(readFileSync(path, 'utf8')) as Partial<InstallationSettings>
    const fault = KEYS.find((name) => name in own && !/^[ -~]{16}$/.test(own[name]!))
    if (fault) throw new Error(`"${fault}" needs 16 ASCII characters`)
    return own
  } catch (error) {
    // With other servers than those meant nobody could sign in, and only the file's author can mend it.
    console.error(`The settings file ${path} cannot be used: ${(error as Error).message}`)
    process.exit(1)
  }
}
