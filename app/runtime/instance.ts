import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { renameSync, rmSync } from 'node:fs'
import { connect, createServer, type Socket } from 'node:net'
import { dirname, join } from 'node:path'
import { userDataFolder } from './folders'
import { workFolder } from './workFolder'

/** Names the user, too: others of the computer may have a folder of the same name. */
const nameOf = (folder: string) =>
  `devuzud-${createHash('sha256')
    .update(`${process.getuid?.() ?? ''}${folder}`)
    .digest('hex')}`

/** Where the process that uses the folder of user data listens. Unlike a file, it cannot outlive a crash. */
async function findAddress() {
  if (process.platform === 'win32') return `\\\\.\\pipe\\${nameOf(userDataFolder)}`
  const address = join(userDataFolder, 'running')
  if (workFolder() === userDataFolder) return address
  // The disk may have filled up under a running terminal.
  if (await isAnswered(address)) return address
  // Linux has names that need no disk; elsewhere nobody can listen there, and each start is the first one.
  return `\0${nameOf(userDataFolder)}`
}

const isFile = (address: string) => address.startsWith('/')

/** Systems cut the path of a socket off from about here, and two folders would then share one. */
const LONGEST_PATH = 103

/** What a terminal says that goes on running. One that ends says nothing, and its visitors wait until it has gone. */
const HERE = 'here'

/** The longest that a start waits for the terminal before it. */
const PATIENCE = 10_000

const server = createServer().unref()

const waiting: Socket[] = []
let isEnding = false

const isAnswered = (path: string) =>
  new Promise<boolean>((resolve) => {
    const visit = connect(path)
    visit.once('data', () => resolve(true))
    visit.once('error', () => resolve(false))
    visit.once('close', () => resolve(false))
    visit.setTimeout(PATIENCE, () => {
      resolve(true)
      visit.destroy()
    })
  })

const hasCode = (error: unknown, code: string) => (error as NodeJS.ErrnoException).code === code

/** Only one process can take an address that is free. */
const isTaken = (address: string) =>
  once(server.listen(address), 'listening').then(
    () => false,
    (error: unknown) => hasCode(error, 'EADDRINUSE'),
  )

/** A crash leaves its socket behind. Another start may do the same at this moment, and be the faster one. */
async function clearAddress(address: string) {
  const aside = join(dirname(address), String(process.pid))
  try {
    renameSync(address, aside)
  } catch (error) {
    if (hasCode(error, 'ENOENT')) return
    throw error
  }
  if (await isAnswered(aside)) renameSync(aside, address)
  else rmSync(aside, { force: true })
}

/**
 * Two terminals would overwrite each other's stores. Answers false when another one uses the user data;
 * that one then hears `onSecondStart`.
 */
export async function claimUserData(onSecondStart: () => void) {
  const address = await findAddress()
  // The browser engine refuses a second start too, with fewer manners.
  if (Buffer.byteLength(address) > LONGEST_PATH) return true
  server.on('connection', (visitor) => {
    visitor.on('error', () => undefined)
    if (isEnding) return void waiting.push(visitor.unref())
    visitor.end(HERE)
    onSecondStart()
  })
  while (await isTaken(address)) {
    if (await isAnswered(address)) return false
    if (isFile(address)) await clearAddress(address)
  }
  return true
}

/** From here on, whoever starts the terminal gets a new one as soon as this one has ended. */
export const announceEnd = () => void (isEnding = true)

export function releaseUserData() {
  server.close()
  for (const visitor of waiting) visitor.destroy()
}
