import type { LogEntry } from '@/contract/services/runtime'

/** Local time, though it ends in "Z": the collection service reads it so. */
const clientTime = (timestamp: string) => `${timestamp.replace(' ', 'T')}Z`

export const formatEntry = ({ message, stack, level, timestamp }: LogEntry) => ({
  content: message,
  logPosition: stack,
  logLevel: level.toUpperCase(),
  clientTime: clientTime(timestamp),
})

/** One part of form data that holds the JSON text. The content type names its boundary. */
export function formatBody(
  items: unknown[],
  transport: { headers: Record<string, string>; profileSet: Record<string, unknown> },
): string {
  const boundary = `--${Math.random().toString(16)}`
  transport.headers['Content-Type'] = `multipart/form-data; boundary=${boundary}`
  return [
    `--${boundary}`,
    'Content-Disposition: form-data; name="json"; filename="blob" ',
    'Content-Type: application/json',
    '',
    ` ${JSON.stringify({ ...transport.profileSet, errorLogs: items })}`,
    `--${boundary}--`,
    '',
  ].join('\r\n')
}
