import { onMounted, ref } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'
import { insideScreen } from './insideScreen'

const SIZE = { width: 800, height: 480 }
/** Room for the form that completes the user's data. */
const TALL = { width: 800, height: 700 }

export async function showOwnWindow(ownWindow = zuf.api.platform.getWindowById(zuf.id)) {
  try {
    await (await ownWindow)!.show()
  } catch (error) {
    log(JSON.stringify(error))
  }
}

/** The window that this page came with: made hidden, it shows itself once there is something to see. */
export function useLoginWindow() {
  const isShown = ref(false)
  const ownWindow = zuf.api.platform.getWindowById(zuf.id)

  useRootStore().commitTheme('white')
  for (const key of ['themeType', 'theme']) localStorage.setItem(key, 'white')

  onMounted(async () => {
    await showOwnWindow(ownWindow)
    isShown.value = true
  })

  return {
    isShown,
    async setTall(isTall: boolean) {
      const bounds = isTall ? insideScreen({ x: screenX, y: screenY, ...TALL }) : SIZE
      await (await ownWindow)?.setBounds(bounds)
    },
    close: () => void zuf.api.platform.closeWindow(zuf.id),
    minimise: () => void zuf.api.platform.minWindow(zuf.id),
  }
}
