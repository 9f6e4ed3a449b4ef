export interface CatalogItem {
  /** The initial letter, given with the first item of each letter. */
  key?: string
  name: string
  value?: unknown
  [field: string]: unknown
}

export interface CascadeItem {
  name: string
  value?: unknown
  children?: CascadeItem[]
  [field: string]: unknown
}

/** Items by their initial letter. */
export type LetterLists = Record<string, CatalogItem[]>

export type CatalogParam =
  | { type: 'tile'; list: Record<string, LetterLists>; isMultiple?: boolean }
  | { type: 'cascader'; list: CascadeItem[] }
