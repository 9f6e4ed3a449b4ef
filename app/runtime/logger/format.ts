import dayjs from 'dayjs'
import type { LogEntry, LogLevel } from '@/contract/services/runtime'

/** An error gives its message and its stack. */
export function toEntry(message: unknown, level: LogLevel): LogEntry {
  const timestamp = dayjs().format('YYYY-MM-DD HH:mm:ss')
  return message instanceof Error
    ? { level, timestamp, message: message.message, stack: message.stack }
    : { level, timestamp, message }
}

const toText = (value: unknown) =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value)

/** Time, level, message and stack. */
export const formatLine = ({ timestamp, level, message, stack = '' }: LogEntry) =>
  `${timestamp} [${level}] ${toText(message)} ${stack}`

export const createFormatter = (printFormat?: (entry: LogEntry) => unknown) =>
  typeof printFormat === 'function' ? (entry: LogEntry) => toText(printFormat(entry)) : formatLine
