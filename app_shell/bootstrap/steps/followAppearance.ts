import { watch, watchEffect } from 'vue'
import { changeThirdFontSize, changeThirdRiseColor, isWebview } from '../../embedded/pages'
import { useCommonStore } from '../../store/common'
import { useRootStore } from '../../store/root'
import { addDevicePixelRatioChangeEvent, getDevicePixelRatio } from '../../utils/domUtils'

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

  function tellEmbeddedPages() {
    if (store.fontLevel) changeThirdFontSize(store.fontLevel)
    changeThirdRiseColor(store.riseColor)
  }
  watch([() => store.fontLevel, () => store.riseColor], tellEmbeddedPages)
  // A page that comes later has not heard it.
  root.addEventListener(
    'load',
    ({ target }) => isWebview(target as Element) && tellEmbeddedPages(),
    true,
  )
}

export const followPixelRatio = () =>
  addDevicePixelRatioChangeEvent(() => useCommonStore().setDevicePixelRatio(getDevicePixelRatio()))
