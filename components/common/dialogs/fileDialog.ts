import { zuf } from '@/app_shell/zuf'
import type { DialogRequest } from '@/contract/services/platform'
import { telling } from './notices'

/** Asks the user for files. A slow computer takes seconds to open the dialog, to which this window loses the keyboard. */
export function showFileDialog(request: DialogRequest) {
  const answer = zuf.api.platform.showDialog(request)
  const opened = new Promise<void>((resolve) =>
    addEventListener('blur', () => resolve(), { once: true }),
  )
  const ended = answer.then(
    () => undefined,
    () => undefined,
  )
  void telling('正在打开…', () => Promise.race([ended, opened]))
  return answer
}
