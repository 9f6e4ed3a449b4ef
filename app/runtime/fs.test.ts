import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, it, vi } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'home-'))
vi.stubEnv('HOME', home)
vi.stubEnv('XDG_CONFIG_HOME', home)
vi.mock('./desktop', () => ({}))
const { fs } = await import('./fs')

afterEach(() => rmSync(home, { recursive: true }))

it('saves beside a file of the same name, and leaves no part behind', async () => {
  const save = (text: string, size = text.length) => {
    const letters = [...text]
    const read = async () => Buffer.from(letters.shift() ?? '')
    return fs.saveDownload({ name: '日K线.xlsx', size, read })
  }
  expect([await save('first'), await save('second')]).toEqual(['日K线.xlsx', '日K线 (1).xlsx'])
  // The page that sends the bytes has gone.
  await expect(save('third', 9)).rejects.toThrow('Only 5 of 9 bytes')
  const folder = join(home, 'Downloads')
  expect(readdirSync(folder)).toHaveLength(2)
  expect(readFileSync(join(folder, '日K线.xlsx'), 'utf8')).toBe('first')
})

it("opens a user's store also where no folder can be made for it", async () => {
  mkdirSync(home, { recursive: true })
  writeFileSync(join(home, 'Devuzud'), 'a file where a folder should be')
  const store = (await fs.createStorageTo('7'))!
  expect(await store.get('theme')).toBeUndefined()
  await expect(store.set('theme', 'white')).rejects.toThrow()
  expect(await store.get('theme')).toBe('white')
})
