/** What a page's `render` answers, and what travels to its view. */
export type Tree = string | { tag: string; attributes: Attributes; children: Tree[] }

export interface Attributes {
  /** The page's method that a tap calls, with `value`. */
  tap?: string
  value?: unknown
  [name: string]: unknown
}

/** What a view tells the service layer. */
export interface Tap {
  pageId: string
  method: string
  value?: unknown
}
