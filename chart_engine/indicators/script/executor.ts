import type { JSSymbolData } from '../symbolData/jsSymbolData'
import { ServeDataJob } from '../symbolData/serveDataJob'
import type { ScriptJob } from './dataJobs'

/** Gets the data of a script together, one job after another, then lets it run. */
export class ScriptExecutor {
  private next = 0

  constructor(
    private readonly jobs: readonly ScriptJob[],
    private readonly data: JSSymbolData,
    private readonly evaluate: () => void,
  ) {}

  /** A job whose data nobody delivers never comes back here: the script stays without values. */
  RunNextJob() {
    const job = this.jobs[this.next++]
    if (job) ServeDataJob(this.data, job, () => this.RunNextJob())
    else this.evaluate()
  }
}
