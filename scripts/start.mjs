// npm start: makes ready what is missing, then becomes the terminal's main process.
import { makeReady, root } from './ready.mjs'

await makeReady('pages', 'programs')

// A terminal that starts itself anew needs no look at the sources.
process.argv[1] = `${root}.cache/programs/main.js`
await import('../.cache/programs/main.js')
