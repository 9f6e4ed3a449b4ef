/** What a window is made from. The platform does what it can of it and never fails for the rest. */
export interface WindowOptions {
  width?: number
  height?: number
  minWidth?: number
  minHeight?: number
  maxWidth?: number
  maxHeight?: number
  frame?: boolean
  titleBarStyle?: string
  transparent?: boolean
  title?: string
  resizable?: boolean
  maximizable?: boolean
  minimizable?: boolean
  movable?: boolean
  alwaysOnTop?: boolean
  /** False for one that comes unasked: it takes clicks, and leaves the keyboard where the user types. */
  focusable?: boolean
  /** The number of the window that this one belongs to, and always stands before. */
  parent?: number
  fullscreen?: boolean
  show?: boolean
  /** The file of a picture. */
  icon?: string
  backgroundColor?: string
  /** The page shows the window itself. */
  showByClient?: boolean
  /** Maximise right after creation. */
  maximize?: boolean
  /** Read by the detached-tab page from its address. */
  mutipleTab?: boolean
}

export interface Bounds {
  x: number
  y: number
  width: number
  height: number
}

/** What a frame lets a page of the web do: everything short of replacing the window's page or another tab's. */
export const GUEST_SANDBOX =
  'allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-downloads'

/**
 * Only pages of its own origin may go to a "blob:" address. The shell answers this path of any origin with a
 * page that goes on to the blob which the fragment names.
 */
export const BLOB_DOOR = '/__shell/blob'
