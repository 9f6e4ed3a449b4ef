import type { CSSProperties } from 'vue'

/** A title in a strip of tabs. */
export interface TabTitle {
  id: string | number
  name: string
  code?: string | number
  url?: string
}

/** What a tab shows; the strips need no more of it than this. */
export interface TabDescriptor {
  id: string | number
  name?: string
}

/** The tab model of a window, as the strips read it. */
export interface TabConfig {
  /** Titles in the order shown. */
  names: TabTitle[]
  /** Tabs in the order of their contents. */
  tabs: TabDescriptor[]
  /** How many titles stand in the strip; the rest is in the overflow list. */
  showTabNumber: number
  showSelectIcon?: boolean
  /** Every tab but the first can be closed. */
  showDeleteTab?: boolean
  /** A selection becomes the selected tab of the page. */
  isMainTab?: boolean
  tabStyles?: CSSProperties
  tabBarStyle?: CSSProperties
}

export interface TabPosition {
  index: number
  id: string | number
}
