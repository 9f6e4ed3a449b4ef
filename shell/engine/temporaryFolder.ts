import { accessSync, constants } from 'node:fs'

/** The engine keeps a socket some folders further down, and the whole address may have 107 bytes. */
const LONGEST = 60

function takesSockets(folder: string) {
  try {
    accessSync(`${folder}/.`, constants.W_OK | constants.X_OK)
    return Buffer.byteLength(folder) <= LONGEST
  } catch {
    return false
  }
}

/** Leaves the engine its usual folder for temporary files where it would not start with the chosen one. */
export function temporaryFolder(): NodeJS.ProcessEnv {
  const { TMPDIR } = process.env
  const isRight = process.platform !== 'linux' || !TMPDIR || takesSockets(TMPDIR)
  return isRight ? {} : { TMPDIR: undefined }
}
