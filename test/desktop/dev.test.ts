import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'
import { startTerminal } from '../support/terminal'

test('what is edited changes in the page that shows it', async () => {
  // The folder is served, as all below the checkout, but is no source: other runs would take that for changed.
  const folder = mkdtempSync(fileURLToPath(new URL('../../.cache/dev-', import.meta.url)))
  const write = (text: string) =>
    writeFileSync(`${folder}/Note.vue`, `<template><p id="note">${text}</p></template>`)
  const mount = `import { createApp } from 'vue'
    import Note from './Note.vue'
    createApp(Note).mount(document.body.appendChild(document.createElement('div')))`
  write('before')
  writeFileSync(`${folder}/mount.js`, mount)

  const terminal = await startTerminal({ program: 'scripts/dev.mjs' })
  try {
    const page = await terminal.page('index')
    const shown = () => page.$eval('#note', ({ textContent }) => textContent)
    await page.addScriptTag({ type: 'module', url: `/@fs${folder}/mount.js` })
    expect(await shown()).toBe('before')
    write('after')
    await expect.poll(shown).toBe('after')
  } finally {
    await terminal.stop()
    rmSync(folder, { recursive: true })
  }
})
