// npm start: makes ready what is missing, then becomes the terminal's main process.
import { isBuilt, makeReady, root } from './ready.mjs'

// The programs alone launch the engine, and the many sources of the pages can be looked at while it starts.
// Where a build is due anyway, no empty window shall wait for it.
if (isBuilt('programs')) await makeReady()
else await makeReady('pages', 'programs')

// A terminal that starts itself anew needs no look at the sources.
process.argv[1] = `${root}.cache/programs/main.js`
const { engineLaunched } = await import('../.cache/programs/main.js')

await engineLaunched
// A build holds up this whole process, so no window is served a page that is out of date.
await makeReady('pages')
