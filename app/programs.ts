import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

// The programs are built side by side into ".cache/programs", and this module into what they share.
const find = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Holds the built pages. A variant with pages of its own names another folder. */
export const applicationFolder = process.env.DEVUZUD_APP_FOLDER ?? find('../../app')

/** The runtime's own pages are built with the terminal's. */
export const runtimePagesFolder = join(applicationFolder, 'dist')

/** The kit that runs mini-programs, and the page that shows them. */
export const templateFolder = join(runtimePagesFolder, 'template')

/** Stands in for every server. */
export const backendProgram = find('backend.js')

/** Reads market tables in a thread. */
export const parserProgram = find('parser.js')

/** Keeps the code-table database in a thread. */
export const codeTableProgram = find('codeTable.js')
