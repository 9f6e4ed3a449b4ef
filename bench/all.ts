// The table of speed in README.md: runs its measurements one after another. The machine should be idle.
import { fork } from 'node:child_process'
import { once } from 'node:events'
import type { Ratio } from './ratios'

const rows: Ratio[] = []
const failed: string[] = []
for (const name of ['start', 'chart/chart', 'tables/board', 'views']) {
  const child = fork(new URL(`${name}.ts`, import.meta.url))
  child.on('message', (row: Ratio) => row.what && rows.push(row))
  const [code] = await once(child, 'exit')
  if (code !== 0) failed.push(`${name}.ts`)
}

console.log('\n| what | ratio | to reach | |\n| --- | --- | --- | --- |')
for (const { what, ratio, limit, remark } of rows)
  console.log(`| ${what} | ${ratio.toFixed(2)} | ${limit} | ${remark} |`)

// What the others have measured is worth its table all the same.
if (failed.length) throw new Error(`Failed: ${failed.join(', ')}`)
