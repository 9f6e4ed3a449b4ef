import { randomUUID } from 'node:crypto'
import type { Stats } from 'node:fs'
import {
  appendFile,
  access,
  chmod,
  chown,
  mkdir,
  open,
  readdir,
  readFile,
  realpath,
  rename as move,
  rm,
  stat,
  writeFile,
} from 'node:fs/promises'
import { basename, dirname, join, parse } from 'node:path'
import { isPlainName } from '@/contract/fileNames'
import type { FileService, FolderItem, NameModifier } from '@/contract/services/runtime'
import { freePath } from '@/shell/system/freePath'
import { parseFile } from '../jsonFile'
import { desktop } from './desktop'
import { downloadsFolder, userDataFolder } from './folders'
import { openStorage, STORE_FILE } from './storage'

const isThere = (path: string) =>
  access(path).then(
    () => true,
    () => false,
  )

/** Systems refuse in different words to make what is there. */
async function makeFolder(path: string) {
  await mkdir(path).catch(async (error: unknown) => {
    if (!(await isThere(path))) throw error
  })
}

/** A folder takes no new file, or none with these rights, or holds another disk's in this place. */
const refusals = ['EACCES', 'EBUSY', 'EINVAL', 'ENOSYS', 'ENOTSUP', 'EPERM', 'EROFS']

/**
 * Puts a whole file in the place of a former one, with its rights: what fails half-way must not cost that one. Answers
 * whether the folder lets it.
 */
async function replaceFile(path: string, content: string | Uint8Array, { mode, uid, gid }: Stats) {
  const target = await realpath(path)
  const part = join(dirname(target), randomUUID())
  try {
    // A disk may put the name in its place before the content, and a power cut leave nothing of either file.
    await writeFile(part, content, { flush: true })
    await chown(part, uid, gid)
    await chmod(part, mode)
    await move(part, target)
    return true
  } catch (error) {
    await rm(part, { force: true }).catch(() => undefined)
    if (refusals.includes(String((error as NodeJS.ErrnoException).code))) return false
    throw error
  }
}

async function rename(path: string, modifier: NameModifier): Promise<string>
async function rename(paths: string[], modifier: NameModifier): Promise<string[]>
async function rename(path: string | string[], modifier: NameModifier) {
  if (!path || !modifier) throw new Error('`path` and `modifier` required')
  const renameOne = async (one: string) => {
    const { dir, name, ext } = parse(one)
    return join(dir, await modifier(name, ext))
  }
  return Array.isArray(path) ? Promise.all(path.map(renameOne)) : renameOne(path)
}

/** What a folder says of a file; nothing of a link that leads nowhere, or a file that has just gone. */
async function describe(folder: string, name: string): Promise<FolderItem[]> {
  const found = await stat(join(folder, name)).catch(() => undefined)
  if (!found) return []
  return [{ name, isFolder: found.isDirectory(), size: found.size, changed: found.mtimeMs }]
}

export const fs: FileService = {
  async createStorageTo(sign) {
    if (!isPlainName(sign)) return null
    const folder = join(userDataFolder, sign)
    // On a disk that takes nothing the store still reads, and says itself what it cannot keep.
    await makeFolder(folder).catch(() => undefined)
    return openStorage(join(folder, STORE_FILE))
  },
  readFile: readFile as FileService['readFile'],
  async readFileAsJSON(path) {
    try {
      return parseFile(await readFile(path))
    } catch {
      return {}
    }
  },
  async writeFile({ path, content }) {
    await makeFolder(dirname(path))
    const isNew = !(await isThere(path))
    // Fails where the file itself is protected, or open in a program that lets nobody else write.
    const file = await open(path, 'a')
    const former = await file.stat().finally(() => file.close())
    try {
      if (!former.size || !(await replaceFile(path, content, former)))
        await writeFile(path, content)
    } catch (error) {
      // Half a file would look like a whole one.
      if (isNew) await rm(path, { force: true }).catch(() => undefined)
      throw error
    }
    return true
  },
  async saveDownload({ name, size, read }) {
    await mkdir(downloadsFolder, { recursive: true })
    // Under its own name there is only ever the whole file.
    const part = join(downloadsFolder, randomUUID())
    try {
      await writeFile(part, '')
      for (let written = 0; written < size;) {
        const piece = await read()
        if (!piece?.length) throw new Error(`Only ${written} of ${size} bytes of ${name} came`)
        await appendFile(part, piece)
        written += piece.length
      }
      const path = freePath(downloadsFolder, name)
      await move(part, path)
      return basename(path)
    } catch (error) {
      await rm(part, { force: true })
      throw error
    }
  },
  access: isThere,
  async readFolder(path) {
    const names = (await readdir(path)).filter((name) => !name.startsWith('.'))
    return (await Promise.all(names.map((name) => describe(path, name)))).flat()
  },
  rename,
  showItemInFolder: async (path) => (await desktop()).showItemInFolder(path),
  async openPath(path) {
    // The system's opener does not tell of a file that has gone.
    await access(path)
    await (await desktop()).openPath(path)
  },
}
