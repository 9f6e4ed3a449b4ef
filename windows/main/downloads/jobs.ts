/*
 * Keeps the list of downloads and runs up to five of them at once. Changes of state go through
 * `advance`, which starts waiting jobs while slots are free and then stores the list; a run that
 * ends changes its job and so starts the next. A job's `wait` tells whether it holds a slot, and
 * `stops` has the way to end each run. Jobs that have left the list are ignored when their runs
 * report later.
 */
import { shallowReactive } from 'vue'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { isDocument } from './files'
import {
  createJob,
  jobsToStart,
  JobState,
  readJobs,
  type DownloadJob,
  type JobOrder,
} from './queue'
import { askForSize, startTransfer, type Outcome, type Progress } from './transfer'

const STORED_AS = 'downloadList'

/** In the order in which they were added. They go on whether or not the manager is shown. */
export const downloadList = shallowReactive<DownloadJob[]>([])

const stops = new Map<DownloadJob, () => void>()

const store = () => void zuf.api.storage.set(STORED_AS, JSON.stringify(downloadList))

/** After every change of the list or of a job's state. */
function advance() {
  // `run` clears `wait` before it first awaits, so the next call already counts these slots as
  // taken.
  for (const job of jobsToStart(downloadList)) void run(job)
  store()
}

function change(job: DownloadJob, changes: Partial<DownloadJob>) {
  Object.assign(job, changes)
  advance()
}

function noteProgress(job: DownloadJob, { filepath, receivedBytes, totalBytes }: Progress) {
  // A removed job may report until its transfer has really stopped.
  if (!downloadList.includes(job)) return
  Object.assign(job, { receivedBytes, totalBytes: totalBytes || undefined })
  // Later reports only update the numbers; the list is not written for every piece of data.
  if (job.state === JobState.PROGRESS) return
  // The name may have got a number.
  const filename = filepath.split(/[/\\]/).at(-1)
  change(job, { state: JobState.PROGRESS, filepath, filename, resumed: true })
}

const endings: Record<Outcome, (job: DownloadJob) => void> = {
  done(job) {
    // What was received is the true size, also where the server told none.
    change(job, { state: JobState.DONE, totalBytes: job.receivedBytes })
    if (job.isAgree && isDocument(job.filename)) void openFile(job)
  },
  failed: (job) => change(job, { state: JobState.FAILED, isUnwritable: false }),
  unwritable: (job) => change(job, { state: JobState.FAILED, isUnwritable: true }),
  stopped: (job) => change(job, { state: JobState.PAUSE }),
  refused: removeJob,
}

async function run(job: DownloadJob) {
  const { outcome, stop } = startTransfer(job, (progress) => noteProgress(job, progress))
  stops.set(job, stop)
  job.wait = false
  const ending = endings[await outcome]
  // The slot must be free before the ending runs, because the ending calls `advance`, which counts
  // the jobs that do not wait.
  stops.delete(job)
  job.wait = true
  if (downloadList.includes(job)) ending(job)
}

export function addJob(order: JobOrder) {
  const job = shallowReactive(createJob(order))
  downloadList.push(job)
  advance()
  void askForSize(job.url).then((size) => {
    // Once the transfer has named its file, its own total counts, and a late answer is dropped.
    if (!job.filepath) job.totalBytes = size
  })
}

/** A job that runs keeps its slot until its file is closed. */
export function pauseJob(job: DownloadJob) {
  if (job.wait) change(job, { state: JobState.PAUSE })
  else stops.get(job)?.()
}

export const resumeJob = (job: DownloadJob) => change(job, { state: JobState.LINKING })

/**
 * The old path stays on the job, but with `resumed` off the start does not go on with that file.
 */
export const retryJob = (job: DownloadJob) =>
  change(job, { state: JobState.LINKING, resumed: false })

export function removeJob(job: DownloadJob) {
  stops.get(job)?.()
  downloadList.splice(downloadList.indexOf(job), 1)
  advance()
}

/** Stops all jobs and lets go of them; what is stored stays. */
export function releaseJobs() {
  for (const stop of stops.values()) stop()
  // Emptied before the stopped runs report, so none of them finds its job here and stores it as
  // paused.
  downloadList.length = 0
}

export function clearJobs() {
  releaseJobs()
  store()
}

export async function restoreJobs() {
  const stored = readJobs(await zuf.api.storage.get(STORED_AS))
  if (!stored.length) return
  // Older jobs go before any that were added while the storage was read.
  downloadList.unshift(...stored.map((job) => shallowReactive(job)))
  advance()
}

export async function openFile({ filename, filepath = '' }: DownloadJob) {
  try {
    await zuf.api.fs.openPath(filepath)
  } catch (error) {
    console.error(error)
    showMessageBox({
      message: `未能打开文件“${filename}”：文件已被移动或删除，或没有可以打开它的程序。`,
    })
  }
}

export function showInFolder({ filepath = '' }: DownloadJob) {
  zuf.api.fs.showItemInFolder(filepath).catch(console.error)
}
