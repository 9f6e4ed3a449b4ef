import { NO_VALUE } from '@/contract/security'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { formatTime } from '@/dictionaries/time/dates'

const isThere = (value?: number): value is number => value !== undefined && value !== NO_VALUE

/** HHMMSSmmm → "09:30" */
export const hourText = (timestamp?: number) =>
  isThere(timestamp) ? formatTime(timestamp).replace(/^(..)(..).*/, '$1:$2') : NO_TEXT

/** YYYYMMDD → "12/25" */
export const dayText = (date?: number) =>
  isThere(date) ? String(date).replace(/^.*(..)(..)$/, '$1/$2') : NO_TEXT

/** HHMMSS → "09:30:05" */
export const clockText = (time: number) =>
  String(time)
    .padStart(6, '0')
    .replace(/^(..)(..)/, '$1:$2:')
