import type { SchemeAnswer, ShellOptions, ShellWindow } from '../types'
import { ownFolder, RUNTIME_FOLDER } from './address'
import { answerFile } from './files'

/** Below this path the main process answers while the page's script waits. */
const SYNCHRONOUS = '/__zuf/'

/** Lets pages of any of the application's origins load the runtime's scripts. No guest gets this far. */
function answerRuntimeFile(folder: string, pathname: string): SchemeAnswer {
  const answer = answerFile(folder, '', pathname)
  return { ...answer, headers: { ...answer.headers, 'Access-Control-Allow-Origin': '*' } }
}

/** Answers requests to the application's own addresses. */
export function createAnswers({ applicationFolder, runtimeFolder, answerSync }: ShellOptions) {
  return async (address: URL, body: string, window: ShellWindow): Promise<SchemeAnswer> => {
    const { pathname } = address
    const folder = ownFolder(address) ?? ''
    if (!pathname.startsWith(SYNCHRONOUS))
      return runtimeFolder && folder === RUNTIME_FOLDER
        ? answerRuntimeFile(runtimeFolder, pathname)
        : answerFile(applicationFolder, folder, pathname)
    try {
      const path = pathname.slice(SYNCHRONOUS.length)
      return (await answerSync?.(path, body, window)) ?? { status: 404 }
    } catch (error) {
      return { status: 500, body: String(error) }
    }
  }
}
