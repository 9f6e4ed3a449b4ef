/** What a host is asked for. */
export interface DataRequest {
  /** The member that asks. */
  Name: string
  Explain: string
  JobID?: number
  Request?: { Url: string; Type: 'POST' | 'GET'; Data: Record<string, unknown> }
  [detail: string]: unknown
}
