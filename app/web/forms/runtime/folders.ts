import type * as desktop from '../../../runtime/folders'

/** A browser has no such file. */
export const codeTableFile: typeof desktop.codeTableFile = ''
