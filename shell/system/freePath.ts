import { existsSync } from 'node:fs'
import { basename, join, parse } from 'node:path'

/** Where a file may go, in the order to try: "report.xlsx", "report (1).xlsx", and so on without end. */
export function* numberedPaths(folder: string, fileName: string): Generator<string, never> {
  const { name, ext } = parse(basename(fileName))
  yield join(folder, name + ext)
  for (let count = 1; ; count++) yield join(folder, `${name} (${count})${ext}`)
}

export function freePath(folder: string, fileName: string) {
  const paths = numberedPaths(folder, fileName)
  let path = paths.next().value
  while (existsSync(path)) path = paths.next().value
  return path
}
