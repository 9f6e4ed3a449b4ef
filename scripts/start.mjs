// npm start: makes ready what is missing, then becomes the terminal's main process.
import { makeReady, root } from './ready.mjs'

await makeReady({ pages: true })

process.argv[1] = `${root}app/main.ts`
await import('../app/main.ts')
