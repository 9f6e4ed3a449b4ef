import { afterEach, expect, it, vi } from 'vitest'
import type { LogEntry } from '@/contract/services/runtime'
import { createFormatter, formatLine, toEntry } from './format'
import { createUpload } from './upload'

const entry = (message: unknown): LogEntry => ({ level: 'warn', timestamp: 'now', message })

it('writes texts as they are, records as JSON, and errors with their stack', () => {
  expect(formatLine(entry('set proxy succ'))).toBe('now [warn] set proxy succ ')
  expect(formatLine(entry({ a: 1 }))).toBe('now [warn] {"a":1} ')
  const error = new Error('torn')
  expect(toEntry(error, 'error')).toMatchObject({ message: 'torn', stack: error.stack })
  expect(createFormatter(({ message }) => ({ message }))(entry('x'))).toBe('{"message":"x"}')
})

afterEach(() => vi.useRealTimers())

it('sends a batch at its size or its time, and loses one that fails', async () => {
  vi.useFakeTimers()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const send = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue({})
  const bodies = () => send.mock.calls.map(([, { body }]) => JSON.parse(body).errorLogs)
  const upload = createUpload(
    { url: 'to', size: 30, timeSpan: 5_000, uploadFormat: ({ message }) => ({ message }) },
    send,
  )
  // A record counts as fifteen bytes.
  upload.add(entry(1))
  expect(send).not.toHaveBeenCalled()
  upload.add(entry(2))
  await vi.advanceTimersByTimeAsync(5_000)
  upload.add(entry(3))
  await vi.advanceTimersByTimeAsync(5_000)
  upload.add(entry(4))
  void upload.close()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(bodies()).toEqual([[{ message: 1 }, { message: 2 }], [{ message: 3 }], [{ message: 4 }]])
  expect(warn).toHaveBeenCalledOnce()
})
