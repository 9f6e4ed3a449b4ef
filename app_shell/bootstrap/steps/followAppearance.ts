import { watch, watchEffect } from 'vue'
import {
  changeThirdFontSize,
  changeThirdRiseColor,
  changeThirdTheme,
  onEachLoadedPage,
} from '../../embedded/pages'
import { useCommonStore } from '../../store/common'
import { useRootStore } from '../../store/root'
import { addDevicePixelRatioChangeEvent, getDevicePixelRatio } from '../../utils/domUtils'
import { zuf } from '../../zuf'

/** Puts the user's skin, colours and size of text on the page. */
export function followAppearance() {
  const store = useRootStore()
  const root = document.querySelector('#app')!
  watchEffect(() => {
    root.className = `theme-${store.theme} ${store.theme}-${store.riseColor}`
  })
  watch(
    () => store.fontLevel,
    (level) => {
      if (level) document.documentElement.style.fontSize = `${store.textSize}px`
    },
    { immediate: true },
  )

  // Other windows hear of another size of text, and the tabs' titles are measured anew.
  watch(
    () => store.fontLevel,
    (level) => void zuf.api.platform.publish('vyr/main/tab/fontsize/change', level),
  )

  function tellEmbeddedPages() {
    if (store.fontLevel) changeThirdFontSize(store.fontLevel)
    changeThirdRiseColor(store.riseColor)
    changeThirdTheme(store.theme)
  }
  watch([() => store.fontLevel, () => store.riseColor], tellEmbeddedPages)
  onEachLoadedPage(tellEmbeddedPages)
}

export const followPixelRatio = () =>
  addDevicePixelRatioChangeEvent(() => useCommonStore().setDevicePixelRatio(getDevicePixelRatio()))
