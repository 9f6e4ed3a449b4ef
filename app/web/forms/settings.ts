import { type InstallationSettings, localSettings, pageSettingsOf } from '@/contract/settings'
import type * as desktop from '../../settings'

/** Set by "settings.js", which is served beside the pages. */
const { zufSettings } = window as { zufSettings?: Partial<InstallationSettings> }

export const settings: typeof desktop.settings = () => ({ ...localSettings, ...zufSettings })

export const pageSettings: typeof desktop.pageSettings = () => pageSettingsOf(settings())
