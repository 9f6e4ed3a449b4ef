import { once } from 'node:events'
import { lstatSync } from 'node:fs'
import { connect, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** All that a connection carries, as JSON text. */
export interface LaunchRequest {
  /** The application's folder. */
  appId: string
}

const isWindows = process.platform === 'win32'

export const socketAddress = (isWindows ? '\\\\.\\pipe\\' : '') + join(tmpdir(), 'zufsocket')

/** What the group and all others may do with a file. */
export const OTHERS = 0o077

/** Anybody may put a socket into the temporary folder, and would then learn what is started. */
function requireOwn() {
  const found = isWindows ? undefined : lstatSync(socketAddress, { throwIfNoEntry: false })
  if (found && (found.uid !== process.getuid?.() || (found.isSocket() && found.mode & OTHERS)))
    throw new Error(`${socketAddress} is not this user's alone: please remove it`)
  return isWindows || found?.isSocket()
}

/** Nothing when no daemon listens. */
export async function connectToDaemon(): Promise<Socket | undefined> {
  if (!requireOwn()) return
  const socket = connect(socketAddress)
  return once(socket, 'connect').then(
    () => socket,
    () => undefined,
  )
}
