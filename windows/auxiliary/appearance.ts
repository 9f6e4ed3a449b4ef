/*
 * Colours a page and sizes its text by the stored settings of the user. The colour functions read
 * the settings anew at each call and change nothing without them, while followTextSize goes on
 * after its call and hands each new level to the embedded pages.
 */
import type { OpenPageOptions } from '@/contract/services/platform'
import { changeThirdFontSize, onEachLoadedPage } from '@/app_shell/embedded/pages'
import { textSizeOf, type SystemSetting } from '@/app_shell/store/settings'
import { parseRecord } from '@/contract/parseRecord'
import { storageKeys } from '@/app_shell/storage/storageKeys'
import { openUserStorage } from '@/app_shell/storage/userStorage'
import { zuf } from '@/app_shell/zuf'

export type ColourWish = Pick<OpenPageOptions, 'needSetColor' | 'themeColor'>

const PAPER = '#f2f2f2'
const NIGHT = '#162C46'

/** The skin of the window around a page, and what shows through the page. */
function coloursOf({ needSetColor, themeColor }: ColourWish, userSkin?: string) {
  // A theme colour in the wish decides alone: 'White' gives the light pair, any other text the
  // dark one, whatever skin the user has.
  if (themeColor)
    return themeColor === 'White'
      ? { skin: 'white', background: PAPER }
      : { skin: 'blue', background: NIGHT }
  // A missing needSetColor becomes the text 'undefined', which leaves the decision to the user's
  // skin.
  const isLight = String(needSetColor) === 'false' || userSkin === 'white'
  return { skin: 'white', background: isLight ? PAPER : NIGHT }
}

/**
 * The assignment replaces the whole class list, so the skin before needs no removal.
 */
export const showSkin = (skin: string) =>
  void (document.querySelector('#app')!.className = `theme-${skin}`)

/** Nothing while nobody is signed in. */
async function userSettings() {
  const userStorage = await openUserStorage()
  return userStorage && parseRecord<SystemSetting>(await userStorage.get(storageKeys.setting))
}

/** For a page that belongs to the main window. */
export async function showUserSkin() {
  const settings = await userSettings()
  if (settings?.theme) showSkin(settings.theme)
}

export async function applyColours(wish: ColourWish) {
  const settings = await userSettings()
  if (!settings) return
  const { skin, background } = coloursOf(wish, settings.theme)
  showSkin(skin)
  document.body.style.background = background
}

/** Pages of the main window follow its store, which these do without. */
export async function followTextSize() {
  // Zero stands for no level known yet; a page that loads by then is told nothing.
  let level = 0
  const tellEmbeddedPages = () => level && changeThirdFontSize(level)
  function show(fontLevel: number) {
    level = fontLevel
    document.documentElement.style.fontSize = `${textSizeOf({ fontLevel })}px`
    tellEmbeddedPages()
  }

  // Subscribed before the settings are awaited, so that a change made during that wait still
  // arrives.
  void zuf.api.platform.subscribe('vyr/main/tab/fontsize/change', show)
  onEachLoadedPage(tellEmbeddedPages)
  const settings = await userSettings()
  if (settings?.appearance) show(settings.appearance.fontLevel)
}
