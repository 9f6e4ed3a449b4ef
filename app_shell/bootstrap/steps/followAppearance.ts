import { watch, watchEffect } from 'vue'
import { changeThirdFontSize } from '../../embedded/pages'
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
      if (!level) return
      document.documentElement.style.fontSize = `${10 + level}px`
      changeThirdFontSize(level)
    },
    { immediate: true },
  )
}

export const followPixelRatio = () =>
  addDevicePixelRatioChangeEvent(() => useCommonStore().setDevicePixelRatio(getDevicePixelRatio()))
