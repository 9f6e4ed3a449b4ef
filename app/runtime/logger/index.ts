import type { Logger, LogLevel } from '@/contract/services/runtime'
import { zuf } from '../core'
import { logsFolder } from '../workFolder'
import { keepExceptions } from './exceptions'
import { openLogFiles } from './files'
import { createFormatter, formatLine, toEntry } from './format'
import { createUpload, type UploadTransport } from './upload'

/** The most severe first. */
const levels: LogLevel[] = ['error', 'warn', 'info', 'debug']

const admits = (threshold: LogLevel, level: LogLevel) =>
  levels.indexOf(level) <= levels.indexOf(threshold)

keepExceptions()

let threshold: LogLevel = 'info'
let files = openLogFiles('1m', formatLine)
let uploads: { threshold?: LogLevel; transport: UploadTransport }[] = []

function write(message: unknown, level: LogLevel) {
  const entry = toEntry(message, level)
  if (admits(threshold, level)) files.write(entry)
  for (const upload of uploads)
    if (admits(upload.threshold ?? threshold, level)) upload.transport.add(entry)
}

export const logger: Logger = {
  loggerPath: logsFolder,
  log: async (message, level = 'info') => write(message, level),
  info: async (message) => write(message, 'info'),
  debug: async (message) => write(message, 'debug'),
  warn: async (message) => write(message, 'warn'),
  error: async (message) => write(message, 'error'),

  /** Builds the log anew: uploads that were added before are dropped. */
  async config({ level = 'info', maxSize = '1m', printFormat } = {}) {
    void closeLog()
    threshold = level
    files = openLogFiles(maxSize, createFormatter(printFormat))
  },
  async submitTo(options) {
    const transport = createUpload(options, (url, request) =>
      zuf.net.fetch(url, { ...request, type: 'json' }),
    )
    uploads.push({ threshold: options.level, transport })
  },
  forceUpload: async () => console.log('not support'),
}

/** Sends what the uploads still hold, for good. */
export function endUploads() {
  const ended = uploads.map(({ transport }) => transport.close())
  uploads = []
  return Promise.all(ended)
}

/** Resolves when everything has left this process. */
export const closeLog = () => Promise.all([endUploads(), files.close()])
