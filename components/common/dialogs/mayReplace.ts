import { zuf } from '@/app_shell/zuf'
import { showConfirmBox } from './boxes'

/** Whether a file may be written under a path: where there is one, the user decides. */
export async function mayReplace(path: string): Promise<boolean> {
  if (!(await zuf.api.fs.access(path))) return true
  const message = `“${path.split(/[/\\]/).at(-1)}”已存在，是否替换？`
  return new Promise((resolve) =>
    showConfirmBox({ message, onOk: () => resolve(true), onCancel: () => resolve(false) }),
  )
}
