import { percentDecoded } from '@/app_shell/utils/percentDecoded'
import { baseNameOf } from '@/contract/fileNames'
import type { DownloadRequest } from '@/contract/services/net'
import type { DiskInfo } from '@/contract/services/runtime'
import { formatFileSize } from '@/dictionaries/format/bytes'
import { words } from '@/dictionaries/words'

const lastPartOf = (url: string) => url.replace(/[?#].*/s, '').replace(/.*\//s, '')

export const proposedName = ({ filename, url = '' }: DownloadRequest) =>
  baseNameOf(filename ? String(filename) : percentDecoded(lastPartOf(url)))

export const typeOf = (filename: string) =>
  /\.([^.]+)$/.exec(filename)?.[1]!.toLowerCase() ?? 'unidentified'

const documents = new Set(
  words('xls xlsx csv doc docx ppt pptx pdf txt text png jpg jpeg gif bmp zip rar 7z'),
)

/** Anything else may be a program or hold a script: only the user opens that. */
export const isDocument = (filename: string) => documents.has(typeOf(filename))

export const sizeText = (bytes?: number) => (bytes === undefined ? '未知' : formatFileSize(bytes))

const asFolder = (path: string) => path.replace(/[/\\]?$/, '/')

/** The free bytes of the innermost mount that holds a folder. */
export function freeSpaceOf(folder: string, disks: readonly DiskInfo[]): number | undefined {
  const drive = /^[a-z]:/i.exec(folder)?.[0].toLowerCase()
  const [disk] = disks
    .filter(({ mounted }) => asFolder(drive ?? folder).startsWith(asFolder(mounted)))
    .sort((a, b) => b.mounted.length - a.mounted.length)
  // Drives count in bytes, mounts in blocks.
  return disk && Number(disk.available) * (drive ? 1 : 1024)
}
