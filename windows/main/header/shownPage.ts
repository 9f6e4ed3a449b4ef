import { refreshUrl } from '@/app_shell/embedded/pages'
import { useRootStore } from '@/app_shell/store/root'
import { pageOf } from '../embedded/shownPages'
import { tabList } from '../tabs'

/** Loads the page in view again, in the current skin. */
export const refresh = () => refreshUrl(useRootStore().theme)

/** Back inside the page in view. */
export const goBack = () => pageOf(tabList.selectedId.value ?? '')?.goBack()
