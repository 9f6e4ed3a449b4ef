import {
  type BoardField,
  boardFieldGroups,
  quoteBoardTableFields,
} from '@/dictionaries/fields/boardColumns'

/** A column in the editor. Its field's id does not tell it from others: some fields are offered twice. */
export interface FieldEntry {
  /** "3-4": the fourth of the third group. */
  id: string
  name: string
  /** The group that offers the field, from 1; 0 for none. */
  group: number
  field: BoardField
}

export const fieldGroups = Object.entries(boardFieldGroups).map(([cateId, name], index) => ({
  id: index + 1,
  name,
  cateId,
}))

/** All that the editor offers, group by group. */
export const offeredEntries: readonly FieldEntry[] = fieldGroups.flatMap(({ id: group, cateId }) =>
  quoteBoardTableFields
    .filter(({ from }) => from === cateId)
    .map((field, index) => ({ id: `${group}-${index + 1}`, name: field.name, group, field })),
)

const isNeverOffered = ({ id, name }: BoardField) =>
  quoteBoardTableFields.some((field) => !field.from && field.id === id && field.name === name)

/** The columns of a layout, each with the id of the offer that it takes up. They keep their captions. */
export function entriesOf(fields: readonly BoardField[]): FieldEntry[] {
  const free = new Set(offeredEntries)
  return fields.map((field, index) => {
    const { id, name, from } = field
    const same = isNeverOffered(field) ? [] : [...free].filter((entry) => entry.field.id === id)
    const named = same.filter((entry) => entry.name === name)
    const offer = named.find((entry) => entry.field.from === from) ?? named[0] ?? same[0]
    if (offer) free.delete(offer)
    return { id: offer?.id ?? `0-${index}`, name, group: offer?.group ?? 0, field }
  })
}
