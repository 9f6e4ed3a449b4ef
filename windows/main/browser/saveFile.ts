/*
 * Saves a file that a page offers, either from base64 content in the request or from a URL. A URL
 * is fetched with the headers the server asks for, or opened externally when there are none. A
 * failure is logged and published, not thrown to the caller.
 */
import type { DownloadRequest } from '@/contract/services/net'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { download, downloadContent } from '@/components/common/export/download'
import { authInfoFor } from '../downloads/transfer'

async function saveFromServer({ method, postData }: DownloadRequest, url: string, name: string) {
  const authInfo = await authInfoFor(url)
  // Other sites do not let a page read their files.
  if (!authInfo) return zuf.api.tool.openExternal(url)
  const isPost = method?.toUpperCase() === 'POST'
  const answer = await fetch(url, {
    method,
    headers: {
      ...authInfo,
      TimeStamp: String(authInfo.TimeStamp),
      ...(isPost && { 'Content-Type': 'application/json' }),
    },
    ...(isPost && { body: typeof postData === 'string' ? postData : JSON.stringify(postData) }),
  })
  // An error status does not make fetch reject, so without this the error page would be saved as
  // the file.
  if (!answer.ok) throw new Error(`The server answered ${answer.status}`)
  downloadContent(await answer.blob(), name)
}

/** Hands what a page offers to the browser, which has its own list of downloads. */
export async function saveFile(request: DownloadRequest) {
  const { url, base64, filename } = request
  if (!url) {
    // Drops a data prefix up to the comma. Without a comma indexOf gives -1, so the slice starts
    // at 0 and keeps everything.
    const content = base64?.slice(base64.indexOf(',') + 1)
    return content && download(`data:image/png;base64,${content}`, `${filename || 'image'}.png`)
  }
  // Takes the last part of the path: files/report.pdf?x=1 becomes report.pdf.
  const name = filename || url.split(/[?#]/)[0]!.split('/').at(-1)!
  try {
    await saveFromServer(request, url, name)
  } catch (error) {
    logFailure(`${name} was not downloaded`, error, 'warn')
    await zuf.api.platform.publish('download/failed', name)
  }
}
