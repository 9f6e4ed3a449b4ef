import { createTabList } from './tabList'

/** The tabs of the main window. */
export const tabList = createTabList()
