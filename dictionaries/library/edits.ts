/** Changes to a list of the host's, each of which leaves that list as it is. */
import { words } from '../words'

type Field = { id?: string }

export const without = <Entry extends Field>(fields: readonly Entry[], ids: string) =>
  fields.filter(({ id = '' }) => !words(ids).includes(id))

/** The fields with some changes, by their ids. */
export const changed = <Entry extends Field>(
  fields: readonly Entry[],
  changes: Record<string, Partial<Entry>>,
) => fields.map((field) => ({ ...field, ...changes[field.id ?? ''] }))

export const insertedAfter = <Entry>(
  entries: readonly Entry[],
  isBefore: (entry: Entry) => boolean,
  added: Entry,
) => entries.flatMap((entry) => (isBefore(entry) ? [entry, added] : [entry]))

export const withoutMembers = <Table extends object, Name extends keyof Table>(
  table: Table,
  names: readonly Name[],
) =>
  Object.fromEntries(
    Object.entries(table).filter(([name]) => !names.includes(name as Name)),
  ) as Omit<Table, Name>
