import type { GridFieldSet } from '@/dictionaries/fields/grid'
import type { LiveColumn } from './columns'

/** What the cells of some columns show: by id or, where several columns share one, by caption. */
export type ColumnRules<Row> = Readonly<Record<string, Partial<LiveColumn<Row>>>>

/** A column set of the dictionary for a live table. It gives captions, widths and groups; a filler is left out. */
export const columnsOfSet = <Row>({ fields }: GridFieldSet, rules: ColumnRules<Row> = {}) =>
  fields.flatMap(
    ({ id, name = '', title, type, canSort, commonStyle }, index): LiveColumn<Row>[] => {
      const { width, minWidth = width, textAlign, position, display } = commonStyle
      if (!id || display === 'none') return []
      const isRepeated = fields.findIndex((other) => other.id === id) < index
      const isFrozen = position === 'sticky'
      const column = {
        id: isRepeated ? `${id}-${index}` : id,
        field: id,
        group: type,
        name,
        hint: title,
        width: minWidth ? parseInt(minWidth) : undefined,
        align: textAlign ?? 'left',
        isFrozen,
        sort: canSort,
      }
      return [{ ...column, ...rules[id], ...rules[name] }]
    },
  )
