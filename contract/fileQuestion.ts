/** What the window for files is opened to ask. */
export interface FileQuestion {
  type: 'open' | 'save'
  title: string
  /** The folder to begin in, with the proposed name when a file is saved. */
  defaultPath: string
  filters?: { name: string; extensions: string[] }[]
  properties?: string[]
  buttonLabel?: string
  /** Folders that are one click away. */
  commonFolders: { name: string; path: string }[]
}
