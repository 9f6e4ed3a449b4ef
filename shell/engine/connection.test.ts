/*
 * Plays the engine by writing messages that end with a zero into a stream in memory. Split
 * messages must be joined, and a failing listener may hold up nothing behind it.
 */
import { PassThrough } from 'node:stream'
import { afterEach, expect, it, vi } from 'vitest'
import { connect } from './connection'

const open = () => {
  const output = new PassThrough()
  return { output, connection: connect(new PassThrough(), output) }
}

const event = (text: string) =>
  `${JSON.stringify({ method: 'Target.targetDestroyed', params: { targetId: text } })}\0`

afterEach(() => vi.unstubAllGlobals())

it('joins messages that come in pieces', async () => {
  const { output, connection } = open()
  const heard: string[] = []
  connection.on('Target.targetDestroyed', ({ targetId }) => heard.push(targetId))
  const bytes = Buffer.from(event('图') + event('b'))
  // The first targetId takes three bytes in UTF-8, so this cuts inside a character as well as
  // inside a message.
  for (const byte of bytes) output.write(Buffer.of(byte))
  await vi.waitFor(() => expect(heard).toEqual(['图', 'b']))
})

it('hears every message, also behind one whose listener fails', async () => {
  const reports: (() => void)[] = []
  // `tell` throws a listener's error from setImmediate. Held back here, it can be checked below
  // instead of ending the run as an uncaught error.
  vi.stubGlobal('setImmediate', (report: () => void) => reports.push(report))
  const { output, connection } = open()
  const heard: string[] = []
  connection.on('Target.targetDestroyed', ({ targetId }) => {
    if (targetId === 'a') throw new Error('bad page')
  })
  connection.on('Target.targetDestroyed', ({ targetId }) => heard.push(targetId))
  output.write(event('a') + event('b'))
  await vi.waitFor(() => expect(heard).toEqual(['a', 'b']))
  expect(reports[0]).toThrow('bad page')
})
