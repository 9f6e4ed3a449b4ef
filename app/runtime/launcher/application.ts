import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import { Worker } from 'node:worker_threads'
import { isPlainName } from '@/contract/fileNames'
import { findConfigFile, type ApplicationConfig } from '../configuration'
import { installedRuntime } from './home'
import { log, openLog } from './log'
import type { LaunchRequest } from './socket'

type Description = Pick<ApplicationConfig, 'name' | 'version' | 'runtime'>

const DESCRIBE = `
const { parentPort, workerData } = require('node:worker_threads')
import(workerData).then(({ default: { name, version, runtime } }) =>
  parentPort.postMessage({ name, version, runtime: { version: runtime?.version } }))`

/** A configuration is code. In a thread it is read afresh each time, and whatever it does ends with the thread. */
function readDescription(file: string) {
  const thread = new Worker(DESCRIBE, { eval: true, workerData: pathToFileURL(file).href })
  return new Promise<Description>((resolve, reject) => {
    thread.once('message', resolve).once('error', reject)
    thread.once('exit', () => reject(new Error(`${file} gives no configuration`)))
  }).finally(() => thread.terminate())
}

/** Runs the installed runtime that an application asks for, and keeps what it prints. */
export async function startApplication(request: LaunchRequest) {
  const { appId } = request
  if (!existsSync(appId)) return log.info(`应用${appId}不存在，无法启动ZUF应用主进程`)
  const file = findConfigFile(appId)
  if (!file) return console.log('找不到应用的配置文件，无法启动应用；')

  const { name, version, runtime } = await readDescription(file)
  log.info(`开始启动ZUF3应用${JSON.stringify(request)},runtime版本：${runtime.version}`)
  if (!isPlainName(name) || !isPlainName(runtime.version))
    throw new Error(`${file}: name and runtime.version must be texts without separators`)
  const executable = installedRuntime(runtime.version)
  if (!existsSync(executable)) return log.info(`找不到已经安装的runtime版本:${executable}`)

  // A folder of user data that the first client was given is not for all applications to share.
  const env = { ...process.env, DEVUZUD_USER_DATA: undefined }
  const child = spawn(executable, ['--application', appId], {
    env,
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  const output = openLog(`app-${name}`)
  child.stdout.setEncoding('utf8').on('data', (chunk) => output.info(`[${version}]: ${chunk}`))
  child.stderr.setEncoding('utf8').on('data', (chunk) => output.error(`[${version}]: ${chunk}`))
  child.on('error', (error) => log.error(String(error)))
}
