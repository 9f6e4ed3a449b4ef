import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, describe, expect, it } from 'vitest'
import { fromEngineAddress, ownFolder, toEngineAddress } from './address'
import { answerFile } from './files'

const folder = mkdtempSync(join(tmpdir(), 'files-'))
const application = join(folder, 'app')
mkdirSync(join(application, 'dist/图'), { recursive: true })
writeFileSync(join(folder, 'secret.html'), 'secret')
writeFileSync(join(application, 'dist/index.html'), 'page')
writeFileSync(join(application, 'dist/图/a b.svg'), 'picture')
symlinkSync(join(folder, 'secret.html'), join(application, 'dist/link.html'))
symlinkSync(folder, join(application, 'dist/up'))
afterAll(() => rmSync(folder, { recursive: true }))

/** The way a request takes: the engine parses the address before the files see it. */
function open(address: string) {
  const url = new URL(toEngineAddress(address))
  const { status, body } = answerFile(application, ownFolder(url) ?? '', url.pathname)
  return status === 200 ? String(body) : status
}

describe('files of the application', () => {
  it.each([
    ['zuf://dist/index#/main', 'page'],
    ['zuf://dist/index/#/', 'page'],
    ['zuf://dist/index?a=1#/main?b=/../x', 'page'],
    ['zuf://dist/图/a b.svg', 'picture'],
    ['zuf://dist/../../secret', 404],
    ['zuf://dist/%2e%2e/%2e%2e/secret', 404],
    ['zuf://dist/..%2f..%2fsecret.html', 404],
    ['zuf://dist/..%5c..%5csecret.html', 404],
    ['zuf://dist/link', 404],
    ['zuf://dist/up/secret', 404],
    ['zuf://dist/%00', 404],
    ['zuf://dist/%zz', 404],
    ['zuf://dist/', 404],
  ])('%s', (address, expected) => expect(open(address)).toBe(expected))

  it('shows pages their addresses as they were given', () => {
    const address = 'zuf://dist/index/?a#/main'
    expect(fromEngineAddress(toEngineAddress(address))).toBe(address)
    expect(fromEngineAddress('http://zuf.localhost.example.com/')).not.toMatch(/^zuf/)
  })
})
