import { startBackend } from '../backend'
import { Streamed } from '../backend/http/routes'
import type { BackendOptions } from '../backend/options'
import { answerFile } from '../shell/requests/files'

/** The local back end, with the web build's pages at the root of its origin. */
export const startWebSite = (applicationFolder: string, options?: BackendOptions) =>
  startBackend(options, [
    {
      path: '/',
      answer({ path }) {
        const file = answerFile(applicationFolder, 'dist', path === '/' ? '/index' : path)
        return new Streamed(file.status, file.headers, [Buffer.from(file.body ?? '')])
      },
    },
  ])
