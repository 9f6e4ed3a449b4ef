import { createRequire } from 'node:module'

const description = createRequire(import.meta.url)('../package.json') as { version: string }

export const applicationVersion = description.version
