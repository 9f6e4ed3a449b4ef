import winston from 'winston'
import DailyRotateFile from 'winston-daily-rotate-file'
import type { LogEntry } from '@/contract/services/runtime'
import { logsFolder } from '../workFolder'

const WRITTEN = Symbol.for('message')

export interface LogFiles {
  write(entry: LogEntry): void
  /** Resolves when everything is on the disk. */
  close(): Promise<void>
}

/** The day's file and, in development, the console. */
export function openLogFiles(maxSize: string, format: (entry: LogEntry) => string): LogFiles {
  const daily = new DailyRotateFile({
    dirname: logsFolder,
    filename: 'zuf3-%DATE%',
    extension: '.log',
    datePattern: 'YYYY-MM-DD',
    maxSize,
    maxFiles: '14d',
  })
  const logger = winston.createLogger({
    // Thresholds are the service's own business: an upload may have another one.
    level: 'silly',
    format: winston.format((info) => ({
      ...info,
      [WRITTEN]: format(info.entry as LogEntry),
    }))(),
    transports: [
      daily,
      ...(process.env.NODE_ENV === 'production' ? [] : [new winston.transports.Console()]),
    ],
  })
  // A full disk loses lines, and nothing else.
  for (const stream of [daily, logger]) stream.on('error', () => undefined)

  return {
    write: (entry) => void logger.log({ level: entry.level, message: '', entry }),
    close() {
      const closed = new Promise<void>((resolve) => daily.once('finish', resolve))
      logger.end()
      return closed
    },
  }
}
