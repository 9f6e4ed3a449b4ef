/** What the quote, data-browser and user-record servers say on the wire. */
import type { FieldValue } from './security'

/** One of a user's own settings, as the user-record service keeps it. */
export interface UserDataRecord {
  /** Up to 19 digits: never a number. */
  id: string
  name: string
  value: string
  sort: number
  parentId: string
  /** The family of the record, such as "10003" for watch-list groups. */
  pid: string
  state: number
}

/**
 * Column names under `fields`, and one member per security, keyed by code and market ("600000.XSHG"):
 * a row of values in a snapshot, a list of rows in a history. The order of the members is the rank order.
 */
export type FieldsTable<Row = FieldValue[]> = Record<string, Row | string[]> & { fields: string[] }

export interface DataBrowserReply<Row = Record<string, unknown>> {
  /** "1" when the query ran. */
  success: string
  code: string
  data: { rows: Row[]; attributes: { queryfound: string }; columnmeta?: Record<string, unknown> }
}
