import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import winston from 'winston'
import DailyRotateFile from 'winston-daily-rotate-file'
import { recordsIn } from '@/contract/kinds'
import { parseRecord } from '@/contract/parseRecord'
import type { LogEntry } from '@/contract/services/runtime'
import { logsFolder } from '../workFolder'

const WRITTEN = Symbol.for('message')

export interface LogFiles {
  write(entry: LogEntry): void
  /** Resolves when everything is on the disk. */
  close(): Promise<void>
}

interface LogRecord {
  files: { name: unknown }[]
}

/**
 * Beside the logs lies a record of them, by which the old ones are deleted. A damaged one would end the start, or keep
 * all logs for good; without one, a new one is begun.
 */
function removeDamagedRecords() {
  if (!existsSync(logsFolder)) return
  for (const name of readdirSync(logsFolder).filter((file) => file.endsWith('-audit.json'))) {
    const path = join(logsFolder, name)
    const { files } = parseRecord<LogRecord>(readFileSync(path, 'utf8'))
    const readable = recordsIn(files).filter((file) => typeof file.name === 'string')
    if (readable.length !== files?.length) rmSync(path)
  }
}

/** The day's file and, in development, the console. */
export function openLogFiles(maxSize: string, format: (entry: LogEntry) => string): LogFiles {
  removeDamagedRecords()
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
