import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, it, vi } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'home-'))
vi.stubEnv('HOME', home)
vi.stubEnv('XDG_CONFIG_HOME', home)
vi.mock('./desktop', () => ({}))

/** What was written to the disk, and renamed, in this order. */
const steps: string[] = []
/** How the file system refuses to give a file an owner. */
let refusal: string | undefined
vi.mock('node:fs/promises', async (original) => {
  const real = await original<typeof import('node:fs/promises')>()
  return {
    ...real,
    writeFile(...call: Parameters<typeof real.writeFile>) {
      if ((call[2] as { flush?: boolean } | undefined)?.flush) steps.push('flushed')
      return real.writeFile(...call)
    },
    rename(...call: Parameters<typeof real.rename>) {
      steps.push('renamed')
      return real.rename(...call)
    },
    async chown(...call: Parameters<typeof real.chown>) {
      if (refusal) throw Object.assign(new Error(refusal), { code: refusal })
      return real.chown(...call)
    },
  }
})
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

/** A table behind a link, with rights of its own. */
function exported() {
  const folder = join(home, 'exports')
  mkdirSync(folder, { recursive: true })
  const [file, link] = [join(folder, 'table.xlsx'), join(home, 'link.xlsx')]
  writeFileSync(file, 'former')
  chmodSync(file, 0o666)
  symlinkSync(file, link)
  return { folder, file, link }
}

it('replaces a file as a whole or not at all, where a link leads and with its rights', async () => {
  const { folder, file, link } = exported()
  function* broken() {
    yield 'half'
    throw new Error('no space left')
  }
  const write = (content: unknown, path = link) =>
    fs.writeFile({ path, content: content as string })
  for (const path of [link, join(folder, 'new.xlsx')])
    await expect(write(broken(), path)).rejects.toThrow('no space left')
  expect(readFileSync(file, 'utf8')).toBe('former')
  steps.length = 0
  await write('new')
  expect(steps, 'a power cut leaves the former one, or the new one').toEqual(['flushed', 'renamed'])
  expect(readFileSync(file, 'utf8')).toBe('new')
  expect(statSync(file).mode & 0o777).toBe(0o666)
  expect(readdirSync(folder)).toEqual(['table.xlsx'])
})

it.each(['EINVAL', 'ENOSYS', 'ENOTSUP'])(
  'replaces a file where none has an owner: %s',
  async (code) => {
    const { folder, file } = exported()
    refusal = code
    await fs.writeFile({ path: file, content: 'new' }).finally(() => (refusal = undefined))
    expect(readFileSync(file, 'utf8')).toBe('new')
    expect(readdirSync(folder)).toEqual(['table.xlsx'])
  },
)

it.runIf(process.getuid)('writes to a file whose folder takes no other one', async () => {
  const { folder, file } = exported()
  chmodSync(home, 0o755)
  chmodSync(folder, 0o555)
  // Root may do everything.
  const isRoot = process.getuid!() === 0
  if (isRoot) process.seteuid!(65_534)
  try {
    await expect(fs.writeFile({ path: join(folder, 'other'), content: '' })).rejects.toThrow(
      'EACCES',
    )
    await fs.writeFile({ path: file, content: 'new' })
  } finally {
    if (isRoot) process.seteuid!(0)
    chmodSync(folder, 0o755)
  }
  expect(readFileSync(file, 'utf8')).toBe('new')
})

it("opens a user's store also where no folder can be made for it", async () => {
  mkdirSync(home, { recursive: true })
  writeFileSync(join(home, 'Devuzud'), 'a file where a folder should be')
  const store = (await fs.createStorageTo('7'))!
  expect(await store.get('theme')).toBeUndefined()
  await expect(store.set('theme', 'white')).rejects.toThrow()
  expect(await store.get('theme')).toBe('white')
})
