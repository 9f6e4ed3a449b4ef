import { zuf } from '@/app_shell/zuf'
import { NEW_TAB } from '../tabs/tab'

/** What an embedded page opens as a new window becomes a tab of the main window. */
export const openInTab = (url: string) =>
  void zuf.api.platform.publish('vyr/main/tab/create', { isThird: true, title: NEW_TAB, url })
