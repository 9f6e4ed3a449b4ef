/** npm run charts: the chart engine on a plain page, with sample data. */
import { createServer } from 'vite'

const server = await createServer({ server: { open: '/charts.html' } })
await server.listen()
server.printUrls()
