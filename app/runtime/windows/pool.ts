import type { ShellWindow } from '@/shell/types'
import { connectWindow } from '../bridge/windows'
import { desktop } from '../desktop'

const kept: ShellWindow[] = []

/** Makes hidden windows in advance, for whoever needs one at once. @public */
export async function createBWPool(poolSize = 1) {
  const shell = await desktop()
  for (let made = 0; made < poolSize; made++) {
    const options = {
      width: 1280,
      height: 680,
      show: false,
      frame: false,
      resizable: true,
      title: '',
    }
    const window = await shell.createWindow(options)
    await connectWindow(window)
    kept.push(window)
  }
  return kept
}
