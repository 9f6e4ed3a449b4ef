import type { LogEntry, LogUploadOptions } from '@/contract/services/runtime'

export interface UploadTransport {
  add(entry: LogEntry): void
  /** Sends what is left, for good; resolves when it has gone or cannot go. */
  close(): Promise<unknown>
}

type Send = (
  url: string,
  request: { method: string; headers: Record<string, string>; body: string },
) => Promise<unknown>

const defaults = {
  method: 'post',
  size: 50,
  uploadFormat: ({ message }: LogEntry): unknown => message,
  bodyFormat: (items: unknown[], { profileSet }: { profileSet: Record<string, unknown> }) =>
    JSON.stringify({ ...profileSet, errorLogs: items }),
}

/** Collects entries and sends them in batches; a batch that fails is lost, and nothing waits for it. */
export function createUpload(options: LogUploadOptions, send: Send): UploadTransport {
  const { url, method, size, timeSpan, uploadFormat, bodyFormat } = { ...defaults, ...options }
  // The body's format may set headers of its own.
  const transport = {
    headers: { 'Content-Type': 'application/json', ...options.headers },
    profileSet: options.profileSet ?? {},
  }
  let queue: unknown[] = []
  const timer = timeSpan ? setInterval(() => void flush(), timeSpan) : undefined

  async function flush() {
    if (!queue.length) return
    const items = queue
    queue = []
    const body = bodyFormat(items, transport)
    await send(url, { method, headers: transport.headers, body }).catch((error: unknown) =>
      console.warn('A batch of log entries was not taken', error),
    )
  }

  return {
    add(entry) {
      queue.push(uploadFormat(entry))
      const bytes = queue.reduce<number>((sum, item) => sum + Buffer.byteLength(String(item)), 0)
      if (bytes >= size) void flush()
    },
    close() {
      clearInterval(timer)
      return flush()
    },
  }
}
