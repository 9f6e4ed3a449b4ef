/*
 * Gives the page named stores in place of files, refuses the calls that need real paths, and reads
 * a file that the user has picked into bytes.
 */
import { isPlainName } from '@/contract/fileNames'
import type { FileService } from '@/contract/services/runtime'
import { openStorage } from '../runtime/storage'
import { unavailable } from './unavailable'

/** A browser has stores, but no paths. */
export const fs: FileService = {
  // A sign that fails the check gives null, and no store is opened for it.
  createStorageTo: async (sign) => (isPlainName(sign) ? openStorage(`users/${sign}`) : null),
  access: async () => false,
  ...unavailable('fs', 'readFile', 'readFileAsJSON', 'writeFile', 'rename'),
  ...unavailable('fs', 'readFolder', 'saveDownload', 'showItemInFolder', 'openPath'),
}

export async function importExcel({ target }: Event) {
  const file = (target as HTMLInputElement | null)?.files?.[0]
  if (!file) throw new Error('No file was chosen')
  return new Uint8Array(await file.arrayBuffer())
}
