// npm test: every check side by side, then the end-to-end runs on the pages just built.
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { stripVTControlCharacters } from 'node:util'
import { installDesktop, makeReady, root } from './ready.mjs'
import { variants } from './variants.mjs'

await makeReady()
installDesktop()

/**
 * A command that fails still resolves, with `ok` false, so `Promise.all` waits for the other
 * checks too. Output is collected instead of passed through, which keeps parallel runs from mixing
 * their lines. A child ended by a signal has the code null and counts as failed.
 */
function run(name, command, ...args) {
  const started = Date.now()
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [root + command, ...args], {
      cwd: root,
      env: { ...process.env, FORCE_COLOR: process.env.CI ? '0' : '1' },
    })
    let output = ''
    child.stdout.on('data', (chunk) => (output += chunk))
    child.stderr.on('data', (chunk) => (output += chunk))
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      console.log(`${code === 0 ? 'ok  ' : 'FAIL'} ${name} (${seconds} s)`)
      resolve({ name, ok: code === 0, output })
    })
  })
}

/**
 * Returns only if nothing failed, so a call to it also guards the steps below.
 */
function end(results) {
  const failed = results.filter((result) => !result.ok)
  for (const { name, output } of failed) console.log(`\n── ${name} ──\n${output}`)
  if (failed.length) process.exit(1)
}

/**
 * Kept by name because its output is printed at the very end, also when it passed.
 */
const unitTests = run('unit tests', 'node_modules/vitest/vitest.mjs', 'run', '--project', 'unit')
const checks = await Promise.all([
  unitTests,
  run(
    'formatting',
    'node_modules/prettier/bin/prettier.cjs',
    '--check',
    '--log-level',
    'warn',
    '.',
  ),
  run('lint', 'node_modules/oxlint/bin/oxlint', '--quiet', '--config', 'oxlint.config.mjs'),
  run('forgotten promises', 'scripts/promises.mjs'),
  run('types', 'node_modules/vue-tsc/bin/vue-tsc.js', '--noEmit'),
  run('build', 'node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'),
  ...Object.keys(variants)
    .filter((name) => variants[name].inputs)
    .map((name) => run(`build of "${name}"`, 'scripts/variant.mjs', name, '--build-only')),
])
end(checks)

const report = `${root}.cache/end-to-end.json`

function endToEnd(name, ...words) {
  // Otherwise a run that dies before writing its report would be judged by the one left from an
  // earlier run.
  rmSync(report, { force: true })
  return run(
    name,
    'node_modules/vitest/vitest.mjs',
    'run',
    '--project=end-to-end',
    '--reporter=default',
    '--reporter=test/support/secondTries.ts',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...words,
  )
}

/** Files with a failed test, and those of which only an error is left that nobody has handled. */
function failedFiles({ output }) {
  const { testResults = [] } = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {}
  const failed = testResults.flatMap(({ status, name }) => (status === 'failed' ? name : []))
  // Colour codes could split the phrase that is searched for. The paths found here get the root in
  // front, so that the set can merge them with equal names from the report.
  const told = stripVTControlCharacters(output).matchAll(/originated in "(.+?)" test file/g)
  return [...new Set([...failed, ...Array.from(told, ([, name]) => root + name)])]
}

/** More failed files than this are no chance. */
const MOST_BY_CHANCE = 5

const runs = [await endToEnd('end-to-end')]
const failed = runs[0].ok ? [] : failedFiles(runs[0])
// One to five files are tried again. With none, the run failed without naming a file, and with six
// or more its result stands.
if (failed.length && failed.length <= MOST_BY_CHANCE) {
  // A failure leaves the terminal where no later try expects it: these files begin anew, with the machine to themselves.
  console.log(`Once more: ${failed.map((name) => name.replace(root, '')).join(', ')}`)
  runs.push(await endToEnd('end-to-end, once more', '--no-file-parallelism', ...failed))
}
// The last run decides: a passed second try clears the first failure, while a failed one prints
// both outputs and exits with 1.
end(runs.at(-1).ok ? [] : runs)
for (const { name, output } of [await unitTests, ...runs])
  console.log(`\n── ${name} ──\n${output.trimEnd()}`)
