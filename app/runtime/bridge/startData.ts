import type { SchemeAnswer, ShellWindow } from '@/shell/types'
import { describeServices } from '../core'
import { desktop } from '../desktop'
import { START_PATH, type StartData } from './protocol'

/** What a new page asks for before any of its own code runs. */
export async function answerStart(path: string, { id }: ShellWindow): Promise<SchemeAnswer> {
  if (!START_PATH.endsWith(path)) return { status: 404 }
  const { version } = await desktop()
  const data: StartData = { id, services: describeServices(), platform: process.platform, version }
  return {
    status: 200,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(data),
  }
}
