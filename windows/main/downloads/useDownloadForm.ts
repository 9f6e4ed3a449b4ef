/*
 * Holds the fields for one offered file and turns them into an order for a job. Each new request
 * fills in name and folder afresh, and each change of folder looks up the free space there. That a
 * folder was picked, and whether the file is to be opened, is shared by all forms of the window.
 */
import { computed, ref, watch } from 'vue'
import { baseNameOf } from '@/contract/fileNames'
import type { DownloadRequest } from '@/contract/services/net'
import { zuf } from '@/app_shell/zuf'
import { showFileDialog } from '@/components/common/dialogs/fileDialog'
import { useLoad } from '@/components/common/load/useLoad'
import { freeSpaceOf, proposedName } from './files'
import type { JobOrder } from './queue'

/** These two last as long as the window. */
const isAgree = ref(true)
let hasChosenFolder = false

/** Name and folder of a file that is offered. With `asksForFolder` the user picks a folder before the first one. */
export function useDownloadForm(props: { request: DownloadRequest; asksForFolder: boolean }) {
  const proposed = computed(() => proposedName(props.request))
  const reFilename = ref('')
  const filePath = ref('')
  const isOpenDirectory = () => props.asksForFolder && !hasChosenFolder
  // Both a new request and `confirm` may ask for a folder; a second picker is not opened over the
  // first.
  let isPicking = false

  async function pickFolder() {
    if (isPicking) return
    isPicking = true
    const options = {
      defaultPath: filePath.value,
      properties: ['openDirectory' as const],
      filters: [{ name: 'All', extensions: ['*'] }],
    }
    // Reset on failure too, or no picker could be opened again.
    const answer = await showFileDialog({ type: 'open', options }).finally(
      () => (isPicking = false),
    )
    const [folder] = answer?.filePaths ?? []
    // A cancelled dialog changes nothing, so `confirm` asks again where a folder is required.
    if (!folder) return
    hasChosenFolder = true
    filePath.value = folder
  }

  function begin() {
    reFilename.value = proposed.value
    filePath.value = zuf.api.net.downloader.defaultPath
    if (isOpenDirectory()) void pickFolder()
  }
  watch(() => props.request, begin, { immediate: true })

  const { data: storageSize } = useLoad(
    () => filePath.value,
    async (folder) => freeSpaceOf(folder, await zuf.api.os.getDiskInfo()),
  )

  /** Nothing while something is still to be chosen. */
  function confirm(): JobOrder | undefined {
    // Gives no order even when a folder is then picked: the user has to confirm once more.
    if (isOpenDirectory()) return void pickFolder()
    const { url = '', method, postData: data } = props.request
    // The user may have edited the name, so it is cleaned like the proposed one: "run.exe:a.pdf"
    // becomes "run.exe_a.pdf".
    const [filename, directory] = [baseNameOf(reFilename.value), filePath.value]
    if (!filename || !directory) return undefined
    return { url, filename, directory, isAgree: isAgree.value, method, data }
  }

  return { proposed, reFilename, filePath, storageSize, isAgree, pickFolder, confirm }
}
