import type { CellObject } from '@e965/xlsx'
import type { SheetRows } from './workbook'

const powers: Partial<Record<string, number>> = { 万: 4, 亿: 8 }

/** "1.53亿" as "153000000": a sum over a column would silently leave out whatever has a unit. */
export const inFull = (value: SheetRows[number][number]) =>
  typeof value === 'string'
    ? value.replace(/^(-?\d+(?:\.\d+)?)([万亿])$/, (_, digits, unit) =>
        String(Number(`${digits}e${powers[unit]}`)),
      )
    : value

const figure = /^([+-]?)(?:0|[1-9]\d*|[1-9]\d{0,2}((?:,\d{3})+))(?:\.(\d+))?(%?)$/

/** A number holds no more: further ones, as a transaction's name has, would turn into zeros. */
const EXACT_DIGITS = 15

function figureCell(text: string): CellObject | undefined {
  const [, sign, groups, decimals, percent] = text.match(figure) ?? []
  if (sign === undefined || text.replace(/\D/g, '').length > EXACT_DIGITS) return undefined
  const digits = text.replaceAll(',', '')
  const whole = groups ? '#,##0' : '0'
  const format = `${whole}${decimals ? `.${'0'.repeat(decimals.length)}` : ''}${percent}`
  return {
    t: 'n',
    v: Number(percent ? `${parseFloat(digits)}e-2` : digits),
    z: sign === '+' ? `+${format}` : format,
  }
}

/** "2026-12-25", "2026-12-25,五", "2026/12/25 14:30" or "14:30:05". */
const moment =
  /^(?=\d)(?:(\d{4})([-/])(\d\d)\2(\d\d)(?:[ ,](?=\d)|(?:,[日一二三四五六])?$))?(\d\d:\d\d(?::\d\d)?)?$/

/** Sheets count days, from the end of 1899. */
const [DAY, FIRST_DAY] = [86_400_000, Date.UTC(1899, 11, 30)]

function momentCell(text: string): CellObject | undefined {
  const match = text.match(moment)
  if (!match) return undefined
  const [, year, , month, day, clock = '00:00'] = match
  const date = year ? `${year}-${month}-${day}` : '1899-12-30'
  const days = (Date.parse(`${date}T${clock}Z`) - FIRST_DAY) / DAY
  const format = text
    .replace(/^\d{4}(.)\d\d.\d\d/, 'yyyy$1mm$1dd')
    .replace(/\d\d:\d\d/, 'hh:mm')
    .replace(/\d\d$/, 'ss')
    .replace(/,\D$/, '"$&"')
  // "0000-00-00" is no day.
  return days >= 0 ? { t: 'n', v: days, z: format } : undefined
}

/** From here on sheets write "3.38E+11", as of the turnover of a market, unless they are told how. */
const LARGE = 1e11

/** Figures and times are numbers that look like their texts, so that one can reckon with them. */
export function cellOf(value: SheetRows[number][number]) {
  if (typeof value === 'string') return figureCell(value) ?? momentCell(value) ?? value
  const isLarge = typeof value === 'number' && Math.abs(value) >= LARGE
  return isLarge ? { t: 'n', v: value, z: '0' } : value
}
