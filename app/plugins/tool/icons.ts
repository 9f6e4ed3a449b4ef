import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { userDataFolder } from '../../runtime/folders'
import { prepareRequest, send } from '../../runtime/net/request'

const folder = join(userDataFolder, 'icons')
const fetching = new Set<string>()

/** The cached picture, or its address while it is being fetched for the next time. */
export async function getSaveIcon(address: string, name: string): Promise<string> {
  const path = join(folder, basename(name.replaceAll('\\', '/')))
  try {
    return `data:image/png;base64,${await readFile(path, 'base64')}`
  } catch {
    void fetchIcon(address, path)
    return address
  }
}

/** Writes aside first: a picture that arrives half must not stay. */
async function fetchIcon(address: string, path: string) {
  // ".." is a name, too.
  if (dirname(path) !== folder || fetching.has(path)) return
  fetching.add(path)
  try {
    const { status, body } = await send(prepareRequest(address, {}))
    if (status !== 200) return
    await mkdir(folder, { recursive: true })
    await writeFile(`${path}.part`, body)
    await rename(`${path}.part`, path)
  } catch (error) {
    console.warn(`The icon at ${address} could not be kept`, error)
  } finally {
    fetching.delete(path)
  }
}
