import { isWeb } from '@/app_shell/flags'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import type { DialogRequest } from '@/contract/services/platform'
import { showMessageBox } from '../dialogs/boxes'
import { showFileDialog } from '../dialogs/fileDialog'
import { mayReplace } from '../dialogs/mayReplace'
import { notify, telling } from '../dialogs/notices'
import { downloadContent } from './download'

/** Captions such as "USD/CNY" hold what a path would read as folders. */
export const fileNameOf = (caption: string) => caption.replace(/[\\/:*?"<>|]/g, '_')

const reasons: Record<string, string> = {
  EBUSY: '文件被占用！',
  EACCES: '没有写入权限！',
  EPERM: '没有写入权限！',
  EROFS: '没有写入权限！',
  ENOSPC: '磁盘空间不足！',
  ENAMETOOLONG: '文件名过长！',
}

/** A sentence on why a file was not written, where the error names a usual cause. */
export const reasonOf = (error: string) =>
  Object.entries(reasons).find(([code]) => error.includes(code))?.[1] ?? ''

/** Answers whether the file was written; if not, the user is told. */
export async function reportingFailure(write: () => Promise<unknown>): Promise<boolean> {
  try {
    await write()
    return true
  } catch (error) {
    const text = String(failureText(error))
    log(`An export failed: ${text}`, 'error')
    showMessageBox({ message: `目标文件保存失败！${reasonOf(text)}` })
    return false
  }
}

/** Says that an export goes on, until it has ended. */
export const tellingOfExport = <T>(run: () => Promise<T>) => telling('正在导出…', run)

/**
 * Nothing when the user cancels. `withEnding` completes the name that was chosen. The system's dialog has only asked
 * about that one, so what the whole name would replace is asked about here.
 */
export async function askForPath(
  options: DialogRequest['options'],
  withEnding: (path: string) => string,
) {
  let path: string | undefined
  await reportingFailure(async () => {
    const chosen = (await showFileDialog({ type: 'save', options }))?.filePath
    if (!chosen) return
    const whole = withEnding(chosen)
    if (whole === chosen || (await mayReplace(whole))) path = whole
  })
  return path
}

/** What a page hands over at once, in bytes: it stands still meanwhile. */
const PIECE = 250_000

/** Saves without a question, and says under which name; a browser does that itself. */
export async function saveDownload(content: Blob, name: string) {
  if (isWeb) return downloadContent(content, name)
  let start = 0
  const read = async () =>
    new Uint8Array(await content.slice(start, (start += PIECE)).arrayBuffer())
  const saved = await zuf.api.fs.saveDownload({ name, size: content.size, read })
  notify({ message: `已保存到下载文件夹：${saved}`, type: 'success', duration: 5_000 })
}
