/*
 * Starts the parser in a module worker and passes its messages and errors to two callbacks.
 * Posting to the returned worker and ending it are left to the caller.
 */
import type * as desktop from '../../../../plugins/fin/parserThread'

export const startParser: typeof desktop.startParser = (onAnswer, onFailure) => {
  const thread = new Worker(new URL('../../../parser.ts', import.meta.url), { type: 'module' })
  thread.addEventListener('message', ({ data }) => onAnswer(data))
  thread.addEventListener('error', ({ message }) => onFailure(message))
  return thread
}
