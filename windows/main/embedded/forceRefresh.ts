import { refreshUrl } from '@/app_shell/embedded/pages'
import { useRootStore } from '@/app_shell/store/root'
import { pause } from '@/app_shell/utils/timing'
import { pageOf } from './shownPages'

const TRIES = 4
const TRY_AGAIN_AFTER = 80

/** A tab that has just been opened may not have its page yet. */
async function findPage(tabId: string) {
  for (let tries = 1; ; tries++) {
    const page = pageOf(tabId)
    if (page || tries === TRIES) return page
    await pause(TRY_AGAIN_AFTER)
  }
}

/** Loads the page of a tab again; without one, the page that the user looks at. */
export async function forceRefresh(tabId?: string) {
  const page = tabId && (await findPage(tabId))
  if (page) page.reload()
  else refreshUrl(useRootStore().theme)
}
