/*
 * Starts the worker thread that parses replies and hands its answers and the text of its errors to
 * two callbacks.
 */
import { Worker } from 'node:worker_threads'
import { parserProgram } from '../../programs'
import type { ParseAnswer, ParseRequest } from './replies'

export interface ParserThread {
  postMessage(request: ParseRequest, moved: ArrayBuffer[]): void
}

export function startParser(
  onAnswer: (answer: ParseAnswer) => void,
  onFailure: (reason: string) => void,
): ParserThread {
  const thread = new Worker(parserProgram)
  thread.on('message', onAnswer)
  thread.on('error', (error) => onFailure(error.message))
  // An idle parser must not keep the process from ending.
  thread.unref()
  return thread
}
