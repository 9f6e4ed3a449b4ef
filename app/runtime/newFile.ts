import { mkdir, open } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import { numberedPaths } from '@/shell/system/freePath'

/** Making the file is what takes its name, so that two files never share one. */
export async function createBeside(wanted: string) {
  await mkdir(dirname(wanted), { recursive: true })
  const paths = numberedPaths(dirname(wanted), basename(wanted))
  for (;;) {
    const path = paths.next().value
    try {
      return { path, file: await open(path, 'wx') }
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
    }
  }
}
