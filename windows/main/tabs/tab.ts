import type { F9Entry } from '@/app_shell/functions/f9Entries'
import type { DeepMaterial } from '@/app_shell/store/shortcutKey'
import type { TabDescriptor, TabTitle } from '@/components/common/tabs/tabConfig'

/** The title of a page that has not said yet what it is called. */
export const NEW_TAB = '新标签页'

/** What a tab of the main window shows: a view by its name, or a page of the web by its address. */
export interface Tab extends TabDescriptor {
  id: string
  /** Selects the view. */
  code: string
  name: string
  /** The view's name in the table of function codes. */
  component?: string
  url?: string
  /** A page that somebody named by its address, no function of the user. */
  isThird?: boolean
  functionCode?: string
  functionId?: string | number
  /** Handed to the view. */
  functionParam?: unknown
  params?: unknown
  /** The page is loading. */
  showSpin?: boolean

  /** In-depth material: the kind with its security, or the security that a screen asked for. */
  f9config?: F9Entry
  deepMaterial?: DeepMaterial
  /** The pages that this tab has shown, the current one last. */
  historyTabs?: ResearchPage[]

  /** For the report on its closing. */
  menuId?: string | number
  menu_open_time: string
  operation_mode?: string
}

/** What a tab with in-depth material has shown, and of which security. */
export type ResearchPage = Pick<Tab, 'name' | 'f9config' | 'deepMaterial'> & { url: string }

export type Title = TabTitle & { id: string }
