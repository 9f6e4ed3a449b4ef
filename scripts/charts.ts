/** npm run charts: the chart engine on a plain page, with sample data and one share of the local back end. */
import { createServer } from 'vite'
import { startBackend } from '../backend'

const { url } = await startBackend()
const page = `/charts.html?site=${url}`
const server = await createServer({ server: { open: page } })
await server.listen()
console.log(new URL(page, server.resolvedUrls!.local[0]).href)
