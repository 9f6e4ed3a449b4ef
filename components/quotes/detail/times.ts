import { NO_TEXT } from '@/dictionaries/format/fields'
import { isFigure } from '@/dictionaries/market/values'
import { formatTime } from '@/dictionaries/time/dates'

/** HHMMSSmmm → "09:30"; 0 until there is a deal. */
export const hourText = (timestamp?: number) =>
  timestamp && isFigure(timestamp) ? formatTime(timestamp).replace(/^(..)(..).*/, '$1:$2') : NO_TEXT

/** YYYYMMDD → "12/25" */
export const dayText = (date?: number) =>
  isFigure(date) ? String(date).replace(/^.*(..)(..)$/, '$1/$2') : NO_TEXT

/** HHMMSS → "09:30:05" */
export const clockText = (time: number) =>
  String(time)
    .padStart(6, '0')
    .replace(/^(..)(..)/, '$1:$2:')
