import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdirSync, rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { join } from 'node:path'
import { userDataFolder } from './folders'

const isWindows = process.platform === 'win32'

/** Where the process that uses the folder of user data listens. Unlike a file, it cannot outlive a crash. */
const address = isWindows
  ? `\\\\.\\pipe\\devuzud-${createHash('sha256').update(userDataFolder).digest('hex')}`
  : join(userDataFolder, 'running')

/** Systems cut the path of a socket off from about here, and two folders would then share one. */
const LONGEST_PATH = 103

const server = createServer((visitor) => visitor.destroy()).unref()

const isAnswered = () =>
  once(connect(address).resume(), 'connect').then(
    () => true,
    () => false,
  )

/**
 * Two terminals would overwrite each other's stores. Answers false when another one uses the user data;
 * that one then hears `onSecondStart`.
 */
export async function claimUserData(onSecondStart: () => void) {
  // The browser engine refuses a second start too, with fewer manners.
  if (Buffer.byteLength(address) > LONGEST_PATH) return true
  if (await isAnswered()) return false
  mkdirSync(userDataFolder, { recursive: true })
  if (!isWindows) rmSync(address, { force: true })
  server.on('connection', onSecondStart).listen(address)
  return once(server, 'listening').then(
    () => true,
    ({ code }: NodeJS.ErrnoException) => code !== 'EADDRINUSE',
  )
}

export const releaseUserData = () => void server.close()
