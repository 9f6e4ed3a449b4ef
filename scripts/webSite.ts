import { createHash } from 'node:crypto'
import { startBackend } from '../backend'
import type { Call } from '../backend/http/call'
import { packFor } from '../backend/http/packing'
import { Streamed } from '../backend/http/routes'
import type { BackendOptions } from '../backend/options'
import { answerFile } from '../shell/requests/files'

/** Sounds and pictures are compressed already. */
const isText = (type = '') => /^text|json|svg/.test(type)

/** The build names these files after their content, so none ever changes. */
const isForGood = (path: string) => path.includes('/assets/')

/** A browser asks for a file once, or whether it has changed. */
async function answerPage(folder: string, { path, headers: asked }: Call) {
  const { status, headers, body = '' } = answerFile(folder, 'dist', path === '/' ? '/index' : path)
  if (status !== 200) return new Streamed(status, headers, [Buffer.from(body)])
  const tag = `W/"${createHash('sha1').update(body).digest('base64url')}"`
  const kept = {
    ...headers,
    ETag: tag,
    Vary: 'Accept-Encoding',
    'Cache-Control': isForGood(path) ? 'max-age=31536000, immutable' : 'no-cache',
  }
  if (asked['if-none-match'] === tag) return new Streamed(304, kept)
  if (!isText(headers?.['Content-Type'])) return new Streamed(status, kept, [Buffer.from(body)])
  const packed = await packFor(asked, body)
  return new Streamed(status, { ...kept, ...packed.headers }, [Buffer.from(packed.body)])
}

/** The local back end, with the web build's pages at the root of its origin. */
export const startWebSite = (applicationFolder: string, options?: BackendOptions) =>
  startBackend(options, [{ path: '/', answer: (call) => answerPage(applicationFolder, call) }])
