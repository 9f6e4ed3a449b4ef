import { recordsIn } from '@/contract/kinds'
import { parseRecord } from '@/contract/parseRecord'

export const JobState = { LINKING: 0, PROGRESS: 1, PAUSE: 2, FAILED: 3, DONE: 4 } as const
export type JobState = (typeof JobState)[keyof typeof JobState]

/** What the user has confirmed. */
export interface JobOrder {
  url: string
  filename: string
  directory: string
  /** Opens the file when it is there. */
  isAgree: boolean
  method?: string
  data?: unknown
}

export interface DownloadJob extends JobOrder {
  id: number
  state: JobState
  /** The job holds none of the running slots. */
  wait: boolean
  /** Known from the first data on. */
  filepath?: string
  /** A start goes on with the file instead of making another one. */
  resumed?: boolean
  receivedBytes?: number
  totalBytes?: number
  /** The file could not be written. */
  isUnwritable?: boolean
}

const MOST_RUNNING = 5

let lastId = 0

export const createJob = (order: JobOrder & Partial<DownloadJob>): DownloadJob => ({
  ...order,
  id: ++lastId,
  state: order.state === JobState.PROGRESS ? JobState.LINKING : (order.state ?? JobState.LINKING),
  wait: true,
})

const isUnderWay = ({ state }: DownloadJob) => state <= JobState.PROGRESS

/** The jobs for which a slot is free, the oldest first. */
export function jobsToStart(jobs: readonly DownloadJob[]) {
  const free = MOST_RUNNING - jobs.filter(({ wait }) => !wait).length
  return jobs.filter((job) => job.wait && isUnderWay(job)).slice(0, free)
}

export const readJobs = (stored: string | undefined) =>
  recordsIn<JobOrder>(parseRecord(stored)).map(createJob)
