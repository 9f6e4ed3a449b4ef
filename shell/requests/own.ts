import type { SchemeAnswer, ShellOptions, ShellWindow } from '../types'
import { ownFolder } from './address'
import { answerFile } from './files'

/** Below this path the main process answers while the page's script waits. */
const SYNCHRONOUS = '/__zuf/'

/** Answers requests to the application's own addresses. */
export function createAnswers({ applicationFolder, answerSync }: ShellOptions) {
  return async (address: URL, body: string, window: ShellWindow): Promise<SchemeAnswer> => {
    const { pathname } = address
    if (!pathname.startsWith(SYNCHRONOUS))
      return answerFile(applicationFolder, ownFolder(address) ?? '', pathname)
    try {
      const path = pathname.slice(SYNCHRONOUS.length)
      return (await answerSync?.(path, body, window)) ?? { status: 404 }
    } catch (error) {
      return { status: 500, body: String(error) }
    }
  }
}
