import { colorOfSign, NO_TEXT, type ColorClass } from '@/dictionaries/format/fields'
import { changeChineseUnit, formatNumberByPrecision } from '@/dictionaries/format/numbers'

/** A row of the data service. */
export type Figures = Readonly<Record<string, string | number | null | undefined>>

export interface Cell {
  text: string
  color?: ColorClass
}

/** A caption with its values. */
export interface Line {
  name: string
  cells: readonly Cell[]
  /** The cells name the columns below. */
  isHeading?: boolean
}

export interface Writing {
  decimals?: number
  suffix?: string
  /** Coloured by its sign. */
  isSigned?: boolean
  /** The server sends 0 where it has no value. */
  hidesZero?: boolean
  /** From 10,000 on in 万 and 亿. */
  isAmount?: boolean
}

export const noCell: Cell = { text: NO_TEXT }

export const percent: Writing = { decimals: 2, suffix: '%' }
export const change: Writing = { ...percent, isSigned: true }

/** Zero is a value, and needs no decimals. */
export function cellOf(value: Figures[string], writing: Writing = {}): Cell {
  const { decimals, suffix = '', isSigned, hidesZero, isAmount } = writing
  if (value == null || value === '') return noCell
  const number = Number(value)
  if (number === 0 && hidesZero) return noCell
  if (decimals !== undefined && !Number.isFinite(number)) return noCell
  const counted = isAmount ? changeChineseUnit(number) : number
  const plain =
    decimals === undefined || !number ? value : formatNumberByPrecision(number, decimals)
  const text = (typeof counted === 'string' ? counted : plain) + suffix
  return isSigned ? { text, color: colorOfSign(number) } : { text }
}

export type LineRule = readonly [name: string, field: string, writing?: Writing]

/** One value a line, each from a field of the row. */
export const linesOf = (rules: readonly LineRule[], row: Figures = {}): Line[] =>
  rules.map(([name, field, writing]) => ({ name, cells: [cellOf(row[field], writing)] }))

export const headingOf = (name: string, ...captions: string[]): Line => ({
  name,
  cells: captions.map((text) => ({ text })),
  isHeading: true,
})

/** "2024-09-30" → "2024Q3" */
export function quarterOf(date: Figures[string]) {
  const [, year, month] = /^(\d{4})\D?(\d\d?)/.exec(String(date)) ?? []
  return year ? `${year}Q${Math.ceil(Number(month) / 3)}` : NO_TEXT
}
