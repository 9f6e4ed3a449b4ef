import { ScriptJobId, type ScriptJob } from '../script/dataJobs'
import type { JSSymbolData } from './jsSymbolData'

type Serve = (data: JSSymbolData, job: ScriptJob, done: () => void) => void

const served: Record<number, Serve> = {
  [ScriptJobId.JOB_DOWNLOAD_SYMBOL_DATA]: (_data, _job, done) => done(),
}

/** Serves one data job and calls `done` when its data is there. */
export function ServeDataJob(data: JSSymbolData, job: ScriptJob, done: () => void) {
  served[job.ID]?.(data, job, done)
}
