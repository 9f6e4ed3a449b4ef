import { existsSync } from 'node:fs'
import { basename, join, parse } from 'node:path'

/** The longest name that a file can have, in bytes. A title in Chinese soon takes more. */
const LONGEST_NAME = 255

/** The beginning of a name that leaves room for what follows it. */
function fitting(name: string, rest: string) {
  const room = Math.max(LONGEST_NAME - Buffer.byteLength(rest), 0)
  // A character that is cut in half is left out.
  return new TextDecoder().decode(Buffer.from(name).subarray(0, room), { stream: true }) + rest
}

/** Where a file may go, in the order to try: "report.xlsx", "report (1).xlsx", and so on without end. */
export function* numberedPaths(folder: string, fileName: string): Generator<string, never> {
  const { name, ext } = parse(basename(fileName))
  yield join(folder, fitting(name, ext))
  for (let count = 1; ; count++) yield join(folder, fitting(name, ` (${count})${ext}`))
}

export function freePath(folder: string, fileName: string) {
  const paths = numberedPaths(folder, fileName)
  let path = paths.next().value
  while (existsSync(path)) path = paths.next().value
  return path
}
