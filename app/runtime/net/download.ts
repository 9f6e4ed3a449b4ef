import { mkdir, open, rm, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { baseNameOf } from '@/contract/fileNames'
import type { Download, Downloader, DownloadOptions } from '@/contract/services/net'
import { numberedPaths } from '@/shell/system/freePath'
import { live } from '../bridge/members'
import { onPageGone } from '../bridge/pages'
import { downloadsFolder } from '../folders'
import { openAnswer, type OpenAnswer, type PreparedRequest } from './exchange'
import { readPortion, wholeSize } from './portion'
import { follow, prepareRequest } from './request'

/** A server may take its time to make a file. */
const LONGEST_SILENCE = 60_000

/** Between two reports of progress, whichever downloads they are about. */
const REPORT_GAP = 100

/** The downloads under way. */
const running = new Map<Download, DownloadOptions>()

// The page that comes next goes on with the same files.
onPageGone((isTheirs) => {
  for (const [download, options] of running)
    if (Object.values(options).some(isTheirs)) void download.pause()
})

function prepare({ url, method, data, body, authInfo = {} }: DownloadOptions): PreparedRequest {
  const headers = {
    ...Object.fromEntries(Object.entries(authInfo).map(([name, value]) => [name, String(value)])),
    'content-type': 'application/json;charset=UTF-8',
  }
  const request = prepareRequest(url, { method, data, body, headers, timeout: LONGEST_SILENCE })
  const isRaw = typeof request.body !== 'object' || request.body instanceof Uint8Array
  return isRaw ? request : { ...request, body: JSON.stringify(request.body) }
}

/** Asking from 0, too, has the answer announce the size of the whole. */
function askFrom(offset: number, request: PreparedRequest, signal: AbortSignal) {
  let last: OpenAnswer | undefined
  const headers = { Range: `bytes=${offset}-`, ...request.headers }
  return follow({ ...request, headers }, async (next) => {
    last?.stream.destroy()
    return (last = await openAnswer(next, signal))
  })
}

/** Making the file is what takes its name, so that two downloads never share one. */
async function createBeside(wanted: string) {
  await mkdir(dirname(wanted), { recursive: true })
  const paths = numberedPaths(dirname(wanted), basename(wanted))
  for (;;) {
    const path = paths.next().value
    try {
      return { path, file: await open(path, 'wx') }
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    }
  }
}

const sizeOf = async (path: string) => (await stat(path).catch(() => undefined))?.size

function createDownload(options: DownloadOptions) {
  const { directory = downloadsFolder, filename } = options
  const request = prepare(options)
  let abandon: AbortController | undefined
  let lastRun: Promise<unknown> = Promise.resolve()
  let reportedAt = 0

  function report() {
    reportedAt = Date.now()
    options.progress?.(download.receivedBytes, download.totalBytes)
  }

  async function ask(offset: number, signal: AbortSignal) {
    const { status, stream } = await askFrom(offset, request, signal)
    download.status = status
    const [known, total] = [download.totalBytes, wholeSize(stream.headers)]
    // The server has made the file anew: its rest does not belong to what is here.
    if (offset && known && total && total !== known) {
      stream.destroy()
      return ask(0, signal)
    }
    return { stream, ...readPortion(status, stream.headers, offset) }
  }

  /** Beside the whole file it would open without complaint. What somebody has put in its place stays. */
  async function removeHalf() {
    const { filePath, receivedBytes, totalBytes } = download
    if (receivedBytes !== totalBytes && (await sizeOf(filePath)) === receivedBytes)
      await rm(filePath)
  }

  async function transfer(signal: AbortSignal) {
    const wanted = (download.filePath ||= join(directory, filename))
    const onDisk = download.resumed ? await sizeOf(wanted) : undefined
    const { stream, start, total, hasBody } = await ask(onDisk ?? 0, signal)
    if (onDisk === undefined) await removeHalf()

    const { path, file } =
      onDisk === undefined
        ? await createBeside(wanted)
        : { path: wanted, file: await open(wanted, start ? 'a' : 'w') }
    try {
      Object.assign(download, { filePath: path, receivedBytes: start, totalBytes: total })
      report()
      for await (const chunk of (hasBody ? stream : []) as AsyncIterable<Buffer>) {
        await file.appendFile(chunk)
        download.receivedBytes += chunk.length
        if (Date.now() - reportedAt >= REPORT_GAP * running.size) report()
      }
      // Where the server did not tell the size, this is it.
      download.totalBytes ||= download.receivedBytes
    } finally {
      await file.close()
      report()
    }
    if (total && download.receivedBytes !== total)
      throw new Error(`${filename} ended after ${download.receivedBytes} of ${total} bytes`)
  }

  async function run(own: AbortController, before: Promise<unknown>) {
    await before
    running.set(download, options)
    try {
      await transfer(own.signal)
    } catch (error) {
      if (!own.signal.aborted) options.error?.(error)
      throw error
    } finally {
      own.abort()
      running.delete(download)
    }
    options.success?.(true)
    return true as const
  }

  const download = live({
    resumed: false as boolean,
    receivedBytes: 0,
    totalBytes: 0,
    filePath: '',
    status: 0,
    start(): Promise<true> {
      const before = download.pause()
      const ended = run((abandon = new AbortController()), before)
      lastRun = ended.catch(() => undefined)
      return ended
    },
    async pause() {
      abandon?.abort()
      await lastRun
    },
    resume(): Promise<true> {
      download.resumed = true
      return download.start()
    },
  })
  return download
}

export const downloader: Downloader = Object.assign(
  async (options: DownloadOptions) => {
    const filename = baseNameOf(options.filename ?? '')
    return filename && options.url ? createDownload({ ...options, filename }) : false
  },
  { defaultPath: downloadsFolder },
)
