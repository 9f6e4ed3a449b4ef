import { pageSettingsOf } from '@/contract/settings'
import type * as desktop from '../../settings'
import { completeSettings } from '../../settingsFile'

/** Set by "settings.js", which is served beside the pages. */
const { zufSettings = {} } = window as { zufSettings?: unknown }

const current = completeSettings(zufSettings)

export const settings: typeof desktop.settings = () => current

export const pageSettings: typeof desktop.pageSettings = () => pageSettingsOf(current)
