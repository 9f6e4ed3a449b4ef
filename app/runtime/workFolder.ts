import {
  accessSync,
  chmodSync,
  constants,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { checkProfile } from '@/shell/engine/profile'
import { systemLogsFolder, userDataFolder } from './folders'

/** What the local back end keeps of its users, beside the terminal's own data. */
export const RECORDS_FILE = 'backend.sqlite'

/** Other users of the computer have no business there, whoever made the folder. */
function keepPrivate(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  try {
    chmodSync(folder, 0o700)
  } catch (error) {
    // Somebody else's folder, given to this user, stays as it is.
    if ((error as NodeJS.ErrnoException).code !== 'EPERM') throw error
  }
}

function takesFiles(folder: string) {
  try {
    keepPrivate(folder)
    accessSync(folder, constants.W_OK)
    checkProfile(folder)
    return true
  } catch (error) {
    console.error(`Devuzud cannot write to ${folder} and will keep nothing: ${String(error)}`)
    return false
  }
}

/** Where the whole disk is full, Linux still has a folder in memory. */
const passingParents = [tmpdir(), '/dev/shm']

function tryPassing(parent: string) {
  const folder = mkdtempSync(join(parent, 'devuzud-'))
  process.once('exit', () => rmSync(folder, { recursive: true, force: true, maxRetries: 3 }))
  checkProfile(folder)
  for (const name of [RECORDS_FILE, `${RECORDS_FILE}-wal`]) {
    const records = join(userDataFolder, name)
    // A copy of the file would be as closed as it is.
    if (existsSync(records)) writeFileSync(join(folder, name), readFileSync(records))
  }
  return folder
}

function makePassing() {
  const refusals: unknown[] = []
  for (const parent of passingParents)
    try {
      return tryPassing(parent)
    } catch (error) {
      refusals.push(error)
    }
  throw new Error(`Devuzud cannot start, as no disk takes its files: ${refusals.join('; ')}`)
}

let folder: string | undefined

/**
 * Where the files lie without which nothing runs, such as the engine's profile. It is the folder of user data; where
 * that takes none, a folder that lasts until the end. Stores stay where they are, and say that they are refused.
 */
export const workFolder = () =>
  (folder ??= takesFiles(userDataFolder) ? userDataFolder : makePassing())

export const logsFolder = systemLogsFolder ?? join(workFolder(), 'logs')
