import { startBackend, type Backend } from './index'
import { parseOptions } from './options'

const shown = ({ loginName, password, purpose }: Backend['accounts'][number]) =>
  `  ${loginName}  ${password}  ${purpose}`

const { options, json } = parseOptions(process.argv.slice(2))
const backend = await startBackend(options)

// One line for a program that started this process, the same in words for a person.
if (json) {
  const { port, url, accounts } = backend
  console.log(JSON.stringify({ port, url, accounts }))
} else {
  console.log(`The local back end listens at ${backend.url}`)
  console.log(`Accounts (name, password, what for):\n${backend.accounts.map(shown).join('\n')}`)
}

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void backend.close().then(() => process.exit(0)))
}
// A terminal that started this process talks to it over a channel: no terminal, no back end.
process.once('disconnect', () => void backend.close().then(() => process.exit(0)))
