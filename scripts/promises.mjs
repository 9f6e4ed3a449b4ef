// npm run promises: finds promises that nobody waits for, also in components, whose scripts the linter cannot read.
import { spawnSync } from 'node:child_process'
import {
  cpSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { parse } from 'vue/compiler-sfc'
import { root } from './ready.mjs'

const copy = mkdtempSync(join(tmpdir(), 'promises-'))

/** The script alone, each line where it stands in the component. */
function scriptOf(component) {
  const { script, scriptSetup } = parse(component, { sourceMap: false }).descriptor
  const blocks = [script, scriptSetup].filter(Boolean).map(({ loc }) => loc)
  return component.replace(/[^\n]/g, (letter, at) =>
    blocks.some(({ start, end }) => start.offset <= at && at < end.offset) ? letter : ' ',
  )
}

/** Copies what has types. A component's script stands beside it, where its importers find it. */
function take(source, target) {
  const isLeftOut = /^(\..+|node_modules|app.dist)$/.test(relative(root, source))
  if (isLeftOut || statSync(source).isDirectory()) return !isLeftOut
  if (source.endsWith('.vue')) writeFileSync(`${target}.ts`, scriptOf(readFileSync(source, 'utf8')))
  return /\.(json|m?[jt]s)$/.test(source)
}

try {
  cpSync(root, copy, { recursive: true, filter: take })
  symlinkSync(`${root}node_modules`, join(copy, 'node_modules'), 'junction')
  const linter = [
    `${root}node_modules/oxlint/bin/oxlint`,
    '--ignore-pattern=node_modules',
    '--type-aware',
    '--allow=all',
    '--deny=typescript/no-floating-promises',
  ]
  const { status } = spawnSync(process.execPath, linter, { cwd: copy, stdio: 'inherit' })
  process.exitCode = status ?? 1
} finally {
  rmSync(copy, { recursive: true })
}
