import type { FunctionData } from '@/contract/account'
import type { Researched, ResearchWish } from '../../addresses/research'
import type { Tab } from '../tab'

/** What somebody wants to open, whichever way the wish came. */
export interface Wish {
  /** Selects a view, a page of the web or a dialog. */
  code: string
  /** The user's function behind it. A page that is named by its address has none. */
  fn?: FunctionData
  /** Any tab with the view will do, whichever of its functions opened it. */
  anyTab?: boolean
  /** The title asked for. */
  name?: string
  /** Handed to the view. Without any, an open view keeps those that it has. */
  params?: unknown
  /** Parameters of a menu entry: only a view that is not open yet gets them. */
  firstParams?: unknown
  /** The address of a page of the web. */
  url?: string
  /** What an embedded page says of the security for a research page. */
  target?: ResearchWish
  /** That security, once it is found. */
  subject?: Researched
  menuId?: string | number
  operation_mode?: string
}

/** A way to fulfil a wish in a tab. */
export interface TabPlan {
  /** The title of a new tab. */
  name: string
  /** True for the open tab that serves the wish. */
  fits: (tab: Tab) => boolean
  /** What only a new tab gets. */
  initial?: Partial<Tab>
  /** What an open tab takes over, too; a name becomes its title. */
  content: Partial<Tab>
}
