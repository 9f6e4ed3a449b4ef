// Measures the local back end as a terminal meets it: npx tsx bench/market_data/backend.ts
import { spawn, spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'
import { WebSocket } from 'ws'
import type { FieldsTable } from '@/contract/server'
import { TerminalClient } from '@/backend/testing/client'
import { median } from '../ratios'

const shares = 'XSHG.ESA,XSHG.KSH,XSHE.ESA'
const rankedFields = [
  'px_change_rate',
  'business_balance',
  'vol_ratio',
  'w52_high_px',
  'px_change_rate_60days',
  'ttm_pe_rate',
  'bid_price1',
  'prod_name',
]

/** What an empty program takes to start the same way. */
function emptyStart(): number {
  const from = performance.now()
  spawnSync(process.execPath, ['--import', 'tsx', '-e', '0'])
  return performance.now() - from
}
/**
 * The middle of three starts, so that a single slow one does not shift the figure.
 */
const empty = median([emptyStart(), emptyStart(), emptyStart()])

/**
 * The clock starts before the process does, so the time up to its first line includes loading Node
 * and tsx, just as the empty start does.
 */
const started = performance.now()
const child = spawn(
  process.execPath,
  [
    '--import',
    'tsx',
    fileURLToPath(new URL('../../backend/main.ts', import.meta.url)),
    '--json',
    '--date',
    '20261225',
    '--clock',
    '10:30',
    '--storage',
    '',
  ],
  { stdio: ['ignore', 'pipe', 'inherit'] },
)
const lines = createInterface(child.stdout)
/**
 * The back end tells its address and accounts as JSON in its first line. That line is also the
 * sign that it is ready, so nothing else may be printed before it.
 */
const { url, accounts } = JSON.parse(
  await new Promise<string>((resolve) => lines.once('line', resolve)),
) as { url: string; accounts: { loginName: string; password: string }[] }
const ready = performance.now() - started

const client = new TerminalClient(url)
await client.signIn(accounts[0]!.loginName, accounts[0]!.password)

const rank = async (field: string) => {
  const from = performance.now()
  await client.quote('/quote/v1/sort', {
    en_hq_type_code: shares,
    sort_field_name: field,
    sort_type: 1,
    data_count: 42,
    fields: 'prod_name,last_px,px_change_rate',
  })
  return performance.now() - from
}
/**
 * Stands before the warm-up, since work done just for the first ranking would otherwise vanish in
 * rounds that nobody records.
 */
const firstRanking = await rank('px_change_rate')
for (const field of rankedFields) for (let i = 0; i < 5; i++) await rank(field)
const rankings: Record<string, number> = {}
for (const field of rankedFields) {
  const times: number[] = []
  for (let i = 0; i < 15; i++) times.push(await rank(field))
  rankings[field] = median(times)
}

/**
 * A year of day bars that nobody has asked for yet: the middle one of many securities of a list.
 * A younger one, such as an option, counts with what its bars would cost if they filled a year.
 */
async function yearOfBars(en_hq_type_code: string): Promise<number> {
  const { data } = await client.quote<{ data: { sort: FieldsTable } }>('/quote/v1/sort', {
    en_hq_type_code,
  })
  // Beside the securities the table has the key 'fields', which must not be asked for as a code.
  const keys = Object.keys(data.sort).filter((key) => key !== 'fields')
  const times: number[] = []
  for (let i = 0; i < 40; i++) {
    const from = performance.now()
    // Forty evenly spread places: of 1,000 keys it takes 0, 25, 50 and so on up to 975. A list
    // shorter than 40 yields some keys more than once.
    const prod_code = keys[Math.floor((i * keys.length) / 40)]!
    const answer = await client.quote<{ data: { candle: Record<string, unknown[]> } }>(
      '/quote/v1/kline',
      {
        prod_code,
        fields: 'open_px,high_px,low_px,close_px,business_amount,business_balance',
        data_count: 244,
      },
    )
    // 61 bars in 5 ms count as 5 × 244 / 61 = 20 ms; a full 244 bars keep their time as it is.
    times.push(((performance.now() - from) * 244) / answer.data.candle[prod_code]!.length)
  }
  return median(times)
}
const barLists = ['XSHE.ESA', 'BONDCFES.FBR', 'XSHG.D.CPF', 'XSHO', 'XSGE-O', 'XSGE', 'XBHS']
// The first year only warms the code up.
await yearOfBars('XSHG.ESA')
const years: number[] = []
for (const list of barLists) years.push(await yearOfBars(list))

/** Processor time of the back end in ms; a tick is 10 ms on Linux. */
function processorTime(): number {
  // The command name stands in parentheses and may hold spaces, so the split by spaces begins
  // behind it. The first field left is then the state, and 11 and 12 are the ticks in user and in
  // kernel mode.
  const fields = readFileSync(`/proc/${child.pid}/stat`, 'utf8').split(') ')[1]!.split(' ')
  return (Number(fields[11]) + Number(fields[12])) * 10
}

// 3,000 shares that change every three seconds make 1,000 pushes a second.
const table = await client.quote<{ data: { sort: FieldsTable } }>('/quote/v1/sort', {
  en_hq_type_code: shares,
  sort_field_name: 'business_balance',
  sort_type: 1,
  data_count: 3000,
})
const codes = Object.keys(table.data.sort).filter((key) => key !== 'fields')
const socket = new WebSocket(client.socketAddress)
// The server speaks first. Waiting for its message also makes sure that the socket is open, as
// `send` throws while it still connects.
await new Promise((resolve) => socket.once('message', resolve))
const data = codes.map((key) => key.split('.').reverse())
const body = { prod_grp: { field: ['hq_type_code', 'prod_code'], data }, sub_type: 1 }
socket.send(JSON.stringify({ req: { ver: 1000, funcid: 4001, head: {}, body } }))
await new Promise((resolve) => setTimeout(resolve, 3000))

/**
 * Counting starts after the three seconds, so the first answers to the subscription stay out of
 * the rate.
 */
let pushes = 0
// Counts the keys in the raw text instead of parsing it, which keeps this process light at a high
// rate; a frame without such a key adds 0.
socket.on('message', (frame) => (pushes += String(frame).match(/"\w+\.\w+":\[/g)?.length ?? 0))
const [processorBefore, from] = [processorTime(), performance.now()]
await new Promise((resolve) => setTimeout(resolve, 10_000))
const seconds = (performance.now() - from) / 1000
const memory = /VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${child.pid}/status`, 'utf8'))?.[1]

console.log(
  `ready after                 ${ready.toFixed(0)} ms; an empty program: ${empty.toFixed(0)} ms`,
)
console.log(`first ranking               ${firstRanking.toFixed(0)} ms`)
for (const [field, time] of Object.entries(rankings)) {
  console.log(`ranking of ${field.padEnd(21)}${time.toFixed(1)} ms`)
}
for (const [index, list] of barLists.entries()) {
  // The first list, XSHE.ESA, is the yardstick, so its own ratio is 1.0. Another list in front
  // would change what the ratios mean.
  const [time, ofShare] = [years[index]!, years[0]!]
  const ratio = (time / ofShare).toFixed(1)
  console.log(`a year of ${list.padEnd(22)}${time.toFixed(1)} ms, ${ratio} times a share's`)
}
console.log(`pushes a second             ${(pushes / seconds).toFixed(0)}`)
/**
 * Milliseconds a second, divided by ten, are percent: 2,500 ms in 10 s are 250 ms a second, or 25
 * %.
 */
const load = (processorTime() - processorBefore) / seconds / 10
console.log(`of one core, meanwhile      ${load.toFixed(0)} %`)
console.log(`memory                      ${(Number(memory) / 1024).toFixed(0)} MB`)
socket.terminate()
child.kill()
