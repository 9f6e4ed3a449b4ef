import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { createServer, type Server, type Socket } from 'node:net'
import { text } from 'node:stream/consumers'
import { startApplication } from './application'
import { log } from './log'
import { connectToDaemon, OTHERS, socketAddress, type LaunchRequest } from './socket'

async function serve(connection: Socket) {
  const message = await text(connection)
  // Another daemon has only asked whether this one lives.
  if (!message) return
  log.info(`RVM recived message ${message}`)
  const request = JSON.parse(message) as Partial<LaunchRequest> | null
  if (typeof request?.appId !== 'string') throw new Error('The request names no application')
  await startApplication({ appId: request.appId })
}

/** Whoever can write to the socket has code run, so it is the owner's alone from its first moment. */
async function listen(server: Server) {
  const usual = process.umask(OTHERS)
  server.listen(socketAddress)
  process.umask(usual)
  await once(server, 'listening')
}

/** False when another daemon has the socket. */
async function takeSocket(server: Server) {
  try {
    await listen(server)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
    if ((await connectToDaemon())?.end()) return false
    rmSync(socketAddress, { force: true })
    await listen(server)
  }
  return true
}

/** Starts the applications that clients ask for, until the process is ended. */
export async function runDaemon() {
  // The console is a pipe to the client that started this process, which does not stay.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => undefined)
  const server = createServer((connection) => {
    serve(connection).catch((error: unknown) => log.error(String(error)))
  })
  const isOurs = await takeSocket(server)
  // Removes the socket: no other user of the computer could, nor have a daemon while it is there.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const)
    process.once(signal, () => {
      server.close()
      process.exit()
    })
  log.info(`${isOurs ? 'opened server on' : 'a daemon listens already on'} ${socketAddress}`)
}
