import type * as desktop from '../../../runtime/folders'

/** A browser has no file for the code table. */
export const codeTableFile: typeof desktop.codeTableFile = ''
