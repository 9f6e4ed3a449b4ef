import { fit } from '../storage/fit'
import { storageKeys } from '../storage/storageKeys'
import { openUserStorage } from '../storage/userStorage'
import { inTurn } from '../utils/inTurn'

export type Skin = 'white' | 'blue'

/** In pixels. Widths in pixels are meant for it. */
export const USUAL_TEXT_SIZE = 12

export interface AppearanceSetting {
  /** The page's root font size is 10 pixels and the level. */
  fontLevel: number
  /** The colour of rises; falls get the other one. */
  riseColor: 'red' | 'green'
  zoom?: 'normal' | 'large' | 'superLarge'
}

/** The size of ordinary text, in pixels. */
export const textSizeOf = ({ fontLevel }: Pick<AppearanceSetting, 'fontLevel'>) =>
  fontLevel ? 10 + fontLevel : USUAL_TEXT_SIZE

/** An index of the main window's marquee. */
export interface MarqueeIndex {
  prod_code: string
  finance_mic: string
  hq_type_code: string
  prod_name: string
  title: string
  id: number
  checked: boolean
  disabled: boolean
}

export interface BusinessSetting {
  /** What the status bar shows: the index marquee, the news marquee. Older records lack it and `symbol`. */
  social?: string[]
  timezone: 'local' | 'beijin'
  /** Where a security added to a watch-list group goes: below the others, or first. */
  position: 'below' | string
  symbol?: MarqueeIndex[]
  consultation: unknown
}

export interface BasicSetting {
  instantMessage: boolean
  flexibleSreen: boolean
  /** Opens the tabs of the last time again. */
  recoveryTabs: boolean
  language: 'zh' | 'en'
  messageNotify: 'eject' | 'noeject'
}

/** What a user has chosen. What is stored stands for its whole part: a field that comes later has to be optional. */
export interface SystemSetting {
  appearance: AppearanceSetting
  business: BusinessSetting
  basic: BasicSetting
  theme: Skin
}

const marqueeIndex = (id: number, code: string, market: string, name: string): MarqueeIndex => ({
  prod_code: code,
  finance_mic: market,
  hq_type_code: 'MRI',
  prod_name: name,
  title: name,
  id,
  checked: false,
  disabled: false,
})

export const defaultSettings = (): SystemSetting => ({
  theme: 'white',
  appearance: { fontLevel: 2, riseColor: 'red', zoom: 'normal' },
  business: {
    social: ['symbol', 'consultation'],
    timezone: 'local',
    position: 'below',
    symbol: [
      marqueeIndex(2, '000001', 'XSHG', '上证指数'),
      marqueeIndex(3, '399001', 'XSHE', '深证成指'),
      marqueeIndex(6, '399006', 'XSHE', '创业板指'),
    ],
    consultation: null,
  },
  basic: {
    instantMessage: false,
    flexibleSreen: false,
    recoveryTabs: false,
    language: 'zh',
    messageNotify: 'eject',
  },
})

/** Fails on a damaged record, so that nothing is written over what may still be saved by hand. */
const parseSettings = (text?: string) => JSON.parse(text || '{}') as Partial<SystemSetting>

/** The settings of the signed-in user; nothing when nobody is signed in. What has a wrong form counts as not chosen. */
export async function loadSettings(): Promise<Partial<SystemSetting> | undefined> {
  const userStorage = await openUserStorage()
  if (!userStorage) return
  const stored = parseSettings(await userStorage.get(storageKeys.setting))
  return fit<Partial<SystemSetting>>(stored, defaultSettings(), { fillsIn: false })
}

const writePart = inTurn(async (part: keyof SystemSetting, text: string) => {
  const userStorage = await openUserStorage()
  if (!userStorage) return
  const record = parseSettings(await userStorage.get(storageKeys.setting))
  const next = { ...record, [part]: JSON.parse(text) as unknown }
  await userStorage.set(storageKeys.setting, JSON.stringify(next))
})

/** Replaces one member of the user's record. Each write reads what the one before it has written. */
export const saveSettingPart = <Part extends keyof SystemSetting>(
  part: Part,
  value: SystemSetting[Part],
) => writePart(part, JSON.stringify(value))
