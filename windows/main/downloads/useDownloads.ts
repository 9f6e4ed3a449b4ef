/*
 * Takes requests to save something from the topics and sends each to what can save it: the
 * browser, the download dialog or the export of pictures. What the dialog confirms becomes a job.
 * Stored jobs are restored at the start and released with the surrounding scope, so `useDownloads`
 * has to be called inside one.
 */
import { onScopeDispose } from 'vue'
import type { DownloadRequest } from '@/contract/services/net'
import { isWeb } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { getImageSavePath } from '@/components/common/export/imageUtils'
import { reportingFailure } from '@/components/common/export/saving'
import { openDialog } from '../dialogs/openDialog'
import { useTopics } from '../topics/useTopics'
import { addJob, releaseJobs, restoreJobs } from './jobs'
import type { JobOrder } from './queue'

function onAddJob(order: JobOrder) {
  // Added first, so the download runs even if the dialog cannot be loaded.
  addJob(order)
  void openDialog('downloads', {})
}

async function savePicture(base64: string, filename?: string) {
  const target = await getImageSavePath(filename || undefined)
  if (target) await reportingFailure(() => zuf.api.excel.exportImage(base64, target.path))
}

/**
 * An address goes before picture data; outside the browser, a request with neither is ignored.
 */
async function take(request: DownloadRequest | undefined) {
  if (isWeb && request) await (await import('../browser/saveFile')).saveFile(request)
  else if (request?.url) await openDialog('downloadBox', { request, onAddJob })
  else if (request?.base64) await savePicture(request.base64, request.filename)
}

const tellFailure = (name?: string) =>
  void showMessageBox({ message: `文件“${name}”未能保存：下载中断，或无法写入下载文件夹。` })

/** Takes the files that pages offer, and goes on with those of the last time. */
export function useDownloads() {
  useTopics({ 'download/job/add': take, 'download/failed': tellFailure })
  void restoreJobs()
  // Releasing does not store the list, so unfinished jobs are still there for the next
  // `restoreJobs`.
  onScopeDispose(releaseJobs)
}
