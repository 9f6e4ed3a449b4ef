// npm run variant -- NAME: builds a variant of the terminal, then becomes its program.
import { readFileSync, writeFileSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import { attempt, buildVariant, importSource, makeReady, root } from './ready.mjs'
import { variants } from './variants.mjs'

const [name, ...words] = process.argv.slice(2)
if (!Object.hasOwn(variants, name)) {
  console.log('npm run variant -- NAME, where NAME is one of:')
  for (const [known, { about }] of Object.entries(variants))
    console.log(`  ${known.padEnd(10)}${about}`)
  process.exit(name ? 1 : 0)
}

await makeReady(...(variants[name].inputs ? [] : ['pages']))
const { program, args, env, settings } = buildVariant(name)
if (words.includes('--build-only')) process.exit(0)

await makeReady('programs')
Object.assign(process.env, env)

if (settings) {
  const own = process.env.DEVUZUD_SETTINGS
  const usual = own ? attempt(() => JSON.parse(new TextDecoder().decode(readFileSync(own)))) : {}
  // What is wrong with a file that cannot be read, the terminal says itself.
  if (usual) {
    process.env.DEVUZUD_SETTINGS = `${root}.cache/${name}.settings.json`
    writeFileSync(process.env.DEVUZUD_SETTINGS, JSON.stringify({ ...usual, ...settings }))
  }
}

process.argv.splice(1, Infinity, root + program, ...args, ...words)
await (program.endsWith('.ts') ? importSource(program) : import(pathToFileURL(root + program)))
