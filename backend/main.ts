import { givenOptions, refuse } from './commandLine'
import { controlAddress } from './control/key'
import { startBackend, type Backend } from './index'

const shown = ({ loginName, password, purpose }: Backend['accounts'][number]) =>
  `  ${loginName}  ${password}  ${purpose}`

const { options, json } = givenOptions()
const starting = startBackend(options).catch(refuse)

const end = () => void starting.then((backend) => backend.close()).finally(() => process.exit(0))
// A terminal that started this process talks to it over a channel: no terminal, no back end.
for (const event of ['SIGINT', 'SIGTERM', 'disconnect']) process.once(event, end)
// The terminal may have ended before this program began.
if (process.connected === false) end()

// One line for a program that started this process, the same in words for a person.
const { port, url, accounts } = await starting
if (json) {
  console.log(JSON.stringify({ port, url, accounts }))
} else {
  console.log(`The local back end listens at ${url}`)
  console.log(`Its controls, for instance: ${controlAddress(url, 'clock')}`)
  console.log(`Accounts (name, password, what for):\n${accounts.map(shown).join('\n')}`)
}
