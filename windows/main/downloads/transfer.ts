import { readServerList } from '@/app_shell/network/serverList'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import { renewRefused } from '@/market_data/http/renewal'
import { readSignIn } from '../rights/authorities'
import type { DownloadJob } from './queue'

/** "refused": the job has no name or no address; "unwritable": not the network is to blame, but the disk. */
export type Outcome = 'done' | 'failed' | 'unwritable' | 'stopped' | 'refused'

export interface Progress {
  filepath: string
  receivedBytes: number
  /** 0 when the server does not tell. */
  totalBytes: number
}

const NOT_AUTHORISED = 401
const diskFaults = /\b(EACCES|EBUSY|EEXIST|EIO|EISDIR|ENOENT|ENOSPC|ENOTDIR|EPERM|EROFS)\b/

const originOf = (address: string) => (URL.canParse(address) ? new URL(address).origin : undefined)

/** Says who asks, as of now, and only to the servers of the list. */
export async function authInfoFor(url: string) {
  const { serverlist } = await readServerList()
  const origin = originOf(url)
  if (!origin?.startsWith('http') || !serverlist.some(({ value }) => originOf(value) === origin))
    return undefined
  const token = (await readSignIn()).access_token
  const TimeStamp = Date.now()
  const Signature = await zuf.api.tool.getSignature(TimeStamp, token)
  return { Authorization: `Bearer ${token}`, Signature, TimeStamp }
}

/** One run of a job in the main process, from its start until it ends or is stopped. */
export function startTransfer(job: DownloadJob, onProgress: (progress: Progress) => void) {
  let isStopped = false
  let pause = () => {}

  async function run(mayRenew = true): Promise<Outcome> {
    const sentAt = Date.now()
    const { url, filename, directory, method, data, resumed = false } = job
    const authInfo = await authInfoFor(url)
    const download = await zuf.api.net.downloader({
      url,
      filename,
      directory,
      method,
      data,
      authInfo,
      progress(receivedBytes, totalBytes) {
        if (download) onProgress({ filepath: download.filePath, receivedBytes, totalBytes })
      },
    })
    if (!download) return 'refused'
    if (isStopped) return 'stopped'
    pause = () => void download.pause()
    const { filepath: filePath, receivedBytes = 0, totalBytes = 0 } = job
    if (filePath) Object.assign(download, { resumed, filePath, receivedBytes, totalBytes })
    try {
      await download.start()
      return 'done'
    } catch (error) {
      const isTokenRefused = !!authInfo && download.status === NOT_AUTHORISED
      if (isTokenRefused && mayRenew && (await renewRefused(sentAt))) return run(false)
      throw error
    }
  }

  return {
    outcome: run().catch((error: unknown): Outcome => {
      if (isStopped) return 'stopped'
      const reason = failureText(error)
      log(`${job.filename} was not downloaded: ${reason}`, 'warn')
      return diskFaults.test(reason) ? 'unwritable' : 'failed'
    }),
    stop() {
      isStopped = true
      pause()
    },
  }
}

/** What a server says of a file's size to anybody who asks. */
export async function askForSize(url: string): Promise<number | undefined> {
  const options = { method: 'HEAD', signal: AbortSignal.timeout(10_000) }
  const answer = await fetch(url, options).catch(() => undefined)
  return (answer?.ok && Number(answer.headers.get('Content-Length'))) || undefined
}
