// npm run gallery: every widget with sample data, in a window of the terminal's own shell.
import { makeReady, root } from './ready.mjs'

await makeReady('pages', 'programs')

const { startShell } = await import('../.cache/programs/shell.js')
const shell = await startShell({
  applicationFolder: `${root}app`,
  userDataFolder: `${root}.cache/gallery`,
  windowScript: '',
  guestScript: '',
  switches: process.argv.slice(2),
})
const window = await shell.createWindow({ width: 1200, height: 760, title: '控件' })
await window.load('zuf://dist/gallery')
