// npm start: makes ready what is missing, then becomes the terminal's main process.
import { isBuilt, makeReady, root } from './ready.mjs'

if (isBuilt('programs')) await makeReady()
else await makeReady('pages', 'programs')

// A terminal that starts itself anew needs no look at the sources.
process.argv[1] = `${root}.cache/programs/main.js`
const { onLaunch } = await import('../.cache/programs/main.js')

// The programs alone launch the engine, and the many sources of the pages can be looked at while it starts.
onLaunch(() => (isBuilt('pages') ? undefined : () => makeReady('pages')))
