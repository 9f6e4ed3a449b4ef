import { readFileSync, realpathSync } from 'node:fs'
import { extname, join, sep } from 'node:path'
import type { SchemeAnswer } from '../types'

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
}

export const notFound: SchemeAnswer = { status: 404, body: 'Not found' }

/** The path that an address names, below the application folder; nothing when it names something else. */
function relativePath(folder: string, pathname: string) {
  let path
  try {
    path = decodeURIComponent(pathname)
  } catch {
    return
  }
  const parts = [folder, ...path.split('/')].filter(Boolean)
  // A back slash or a colon would mean more than a name on Windows.
  if (parts.some((part) => part === '..' || /[\\:\0]/.test(part))) return
  return parts.join(sep)
}

/**
 * Answers a file of the application folder. A page needs no ending: "index" and "index/" are "index.html".
 * The files are small: reading them at once takes a tenth of the time that waiting for each step does.
 */
export function answerFile(
  applicationFolder: string,
  folder: string,
  pathname: string,
): SchemeAnswer {
  const relative = relativePath(folder, pathname)
  if (!relative) return notFound
  const path = join(applicationFolder, extname(relative) ? relative : `${relative}.html`)
  try {
    // Links are followed first: what counts is where the file really stands.
    const [root, file] = [realpathSync(applicationFolder), realpathSync(path)]
    if (!file.startsWith(root + sep)) return notFound
    const type = types[extname(path).toLowerCase()] ?? 'application/octet-stream'
    return { status: 200, headers: { 'Content-Type': type }, body: readFileSync(file) }
  } catch {
    return notFound
  }
}
