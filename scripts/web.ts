/** npm run variant -- web: serves the terminal to a browser. It takes the options of the local back end. */
import { join } from 'node:path'
import { givenOptions, refuse } from '../backend/commandLine'
import { openExternal } from '../shell/system/open'
import { startWebSite } from './webSite'

/** A browser keeps a page's storage by its address, so that stays the same. */
const PORT = 8090

const folder = process.env.DEVUZUD_APP_FOLDER!
const { url, accounts } = await startWebSite(folder, {
  port: PORT,
  storage: join(folder, 'backend.sqlite'),
  ...givenOptions().options,
}).catch(refuse)

console.log(`The terminal is served at ${url}/ and signs in by address. Other accounts:`)
for (const account of accounts) console.log(`  ${Object.values(account).join('  ')}`)
await openExternal(url).catch(() => console.log('Please open that address in a browser.'))
