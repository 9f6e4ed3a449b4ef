import { spawn } from 'node:child_process'
import { tmpdir } from 'node:os'
import { resolve } from 'node:path'
import { finished } from 'node:stream/promises'
import { log } from './log'
import { connectToDaemon, type LaunchRequest } from './socket'

/** How long to wait for a daemon that neither listens nor ends, in ms. */
const PATIENCE = 20_000

/** Resolves at the daemon's first line, which it writes once somebody listens. */
async function startDaemon() {
  const words = [...process.execArgv, process.argv[1]!, '--rvm']
  const daemon = spawn(process.execPath, words, {
    detached: true,
    // The daemon must not hold on to the folder of its first client.
    cwd: tmpdir(),
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  daemon.stdout.on('data', (chunk) => console.log(`subprocess: ${chunk}`.trimEnd()))
  daemon.stderr.on('data', (chunk) => console.error(`subprocess-error: ${chunk}`.trimEnd()))
  try {
    await new Promise((listens, fail) => {
      daemon.stdout.once('data', listens)
      daemon.once('error', fail)
      daemon.once('close', (code) => fail(new Error(`The daemon ended with exit code ${code}`)))
      setTimeout(() => fail(new Error('The daemon does not answer')), PATIENCE).unref()
    })
  } catch (error) {
    // Or each further launch would leave another one behind.
    daemon.kill('SIGKILL')
    throw error
  } finally {
    daemon.stdout.destroy()
    daemon.stderr.destroy()
    daemon.unref()
  }
}

async function reachDaemon() {
  const running = await connectToDaemon()
  if (running) {
    log.info('RVM socket 链接成功')
    return running
  }
  log.info('RVM socket 无法连接，即将重新创建RVM进程')
  await startDaemon()
  const started = await connectToDaemon()
  if (!started) throw new Error('The daemon has started, but cannot be reached')
  return started
}

/** Hands an application's folder to the daemon, which is started if need be. */
export async function launch(appId: string | undefined) {
  if (!appId) return log.info('不存在--launch')
  try {
    // The daemon has a working folder of its own.
    const request = JSON.stringify({ appId: resolve(appId) } satisfies LaunchRequest)
    const socket = await reachDaemon()
    await finished(socket.end(request), { readable: false })
    socket.destroy()
    log.info(`RVM socket 消息发送成功 ${request}`)
    log.info('启动进程退出...')
  } catch (error) {
    log.error(String(error))
    process.exitCode = 1
  }
}
