import { fileURLToPath } from 'node:url'

// The programs are built side by side into ".cache/programs", and this module into what they share.
const find = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export const applicationFolder = find('../../app')

/** What the runtime puts into the pages of whichever application it runs. */
export const pageScriptsFolder = find('../../app/dist/bootstrap')

/** Stands in for every server. */
export const backendProgram = find('backend.js')

/** Reads market tables in a thread. */
export const parserProgram = find('parser.js')
