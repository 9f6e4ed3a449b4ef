// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { DownloadOptions } from '@/contract/services/net'
import { freeSpaceOf, proposedName } from './files'
import * as jobs from './jobs'
import { JobState } from './queue'

/**
 * One start of a faked download: its options, what the transfer had set on the download by then,
 * and the two handles with which a test ends it.
 */
interface Run extends DownloadOptions {
  resumed: boolean
  totalBytes: number
  finish: () => void
  fail: (reason?: string) => void
}

/**
 * Hoisted because the mock factories run before ordinary declarations of this module. Tests read
 * it to see what was started, and change it to play another server list or token.
 */
const main = vi.hoisted(() => ({
  stored: {} as Record<string, string>,
  token: '',
  runs: [] as Run[],
  opened: [] as string[],
}))

vi.mock('@/app_shell/zuf', () => {
  async function downloader(options: DownloadOptions) {
    // Replaced when the download starts; until then a pause has nothing to break off.
    let fail = (_reason?: string) => {}
    const download = {
      resumed: false,
      totalBytes: 0,
      filePath: `/files/${options.filename}`,
      // Breaks the start off like a failure. The transfer has set its own flag before it pauses,
      // and so reports "stopped" instead of "failed".
      pause: async () => fail(),
      start: () =>
        new Promise<void>((finish, reject) => {
          fail = (reason = 'broken off') => reject(new Error(reason))
          // Read at the start and not when the download is made, since the transfer assigns both
          // to the object in between.
          const { resumed, totalBytes } = download
          main.runs.push({ ...options, resumed, totalBytes, finish, fail })
        }),
    }
    // Without an address there is no download, which the transfer reports as "refused".
    return !!options.url && download
  }
  const api = {
    net: { downloader },
    logger: { log: vi.fn() },
    fs: { openPath: async (path: string) => main.opened.push(path) },
    user: { userInfo: async () => JSON.stringify({ access_token: main.token }) },
    tool: { getSignature: async () => 'signed' },
    storage: {
      get: async (key: string) => main.stored[key],
      set: async (key: string, text: string) => (main.stored[key] = text),
    },
  }
  return { zuf: fakeZuf({ api }) }
})
// An answer without a Content-Length, so askForSize finds no size and the totals come from
// progress alone.
vi.stubGlobal('fetch', async () => new Response())

/**
 * Waits until the job has passed the awaits before its start. The job returned is the last of the
 * list, so this holds for an order that was accepted, not for one that is dropped.
 */
async function add(filename: string, url = `https://files.example/${filename}`) {
  jobs.addJob({ url, filename, directory: '/files', isAgree: true })
  await flushPromises()
  return jobs.downloadList.at(-1)!
}
const started = async () => (await flushPromises(), main.runs.map(({ filename }) => filename))

// The runs of the test before must settle while the old store is in place; only then are store,
// token and lists replaced. The listed address has a path, though only its origin counts.
beforeEach(async () => {
  jobs.clearJobs()
  await flushPromises()
  const serverlist = JSON.stringify({
    serverlist: [{ name: 'File', value: 'https://files.example/all' }],
  })
  Object.assign(main, { stored: { serverlist }, token: 'first', runs: [], opened: [] })
})

it.each([
  ['ends', () => main.runs[0]!.finish()],
  ['fails', () => main.runs[0]!.fail()],
  ['is paused', () => jobs.pauseJob(jobs.downloadList[0]!)],
  ['is deleted', () => jobs.removeJob(jobs.downloadList[0]!)],
])('starts the next job that waits when one of five %s', async (_, free) => {
  for (const name of 'abcdefgh') await add(name)
  // The jobs a to e hold the five slots, and f waits. Pausing f takes it out of the queue, so the
  // slot that becomes free goes to g.
  jobs.pauseJob(jobs.downloadList[5]!)
  expect(await started()).toEqual([...'abcde'])
  free()
  expect(await started()).toEqual([...'abcdeg'])
})

it('goes on after an end without warning: with the same file, a new token, and nothing that was paused', async () => {
  await add('a')
  jobs.pauseJob(await add('b'))
  // The first progress turns the job to PROGRESS with `resumed` set, and writes the list with 10
  // as its total.
  main.runs[0]!.progress!(4, 10)
  await flushPromises()
  // Plays the end of the program: the list is emptied without being stored, so a is still stored
  // as running and b as paused. Reading turns a back to LINKING, and b stays as it is.
  jobs.releaseJobs()
  await flushPromises()

  Object.assign(main, { token: 'second', runs: [] })
  await jobs.restoreJobs()
  expect(await started()).toEqual(['a'])
  expect(main.runs[0]).toMatchObject({
    resumed: true,
    // By it, a file is told from one that the server has made anew.
    totalBytes: 10,
    authInfo: { Authorization: 'Bearer second' },
  })
})

it('tells a disk that takes no file from a network that fails', async () => {
  const job = await add('a')
  for (const [reason, isUnwritable] of [
    ['ENOSPC: no space left on device, write', true],
    ['connect ECONNREFUSED 127.0.0.1:80', false],
  ] as const) {
    // The last run is the current one, because each retry adds another.
    main.runs.at(-1)!.fail(reason)
    await flushPromises()
    expect(job).toMatchObject({ state: JobState.FAILED, isUnwritable })
    jobs.retryJob(job)
    await flushPromises()
  }
})

// Origins are compared whole: the first host merely begins like the listed one, and the second
// differs in its scheme. Both files are still fetched, but without authInfo; the job without an
// address leaves the list.
it('says who asks to listed servers alone, and drops a job without an address', async () => {
  await add('a', 'https://files.example.evil.test/a')
  await add('b', 'http://files.example/b')
  await add('c', '')
  expect(main.runs.map(({ authInfo }) => authInfo)).toEqual([undefined, undefined])
  expect(jobs.downloadList).toHaveLength(2)
})

it('opens documents by itself, and nothing that could run', async () => {
  // Five names fill the five slots, so all run at once. The last extension decides, in any case of
  // letters: "a.PDF" counts as pdf, "b.pdf.exe" as exe, and "e" has none.
  for (const name of ['a.PDF', 'b.pdf.exe', 'c.desktop', 'd.html', 'e']) await add(name)
  for (const run of main.runs) {
    // The path comes with the progress; a job that finished without any would have none to open.
    run.progress!(1, 1)
    run.finish()
  }
  await flushPromises()
  expect(main.opened).toEqual(['/files/a.PDF'])
})

// An address loses its query and is cut to its last part before it is decoded, so the slash in
// "?to=/b" does no harm and "%2F" does not split the address. A given filename takes precedence
// and is not decoded.
it.each([
  [{ url: 'https://a.example/x/%E5%B9%B4%E6%8A%A5.pdf?to=/b#c' }, '年报.pdf'],
  [{ url: 'https://a.example/..%2F..%2F.profile' }, '.profile'],
  [{ url: 'https://a.example/100%.csv' }, '100%.csv'],
  [{ filename: 'C:\\Windows\\run.bat. ' }, 'run.bat'],
  [{ filename: 'run.exe:a.pdf' }, 'run.exe_a.pdf'],
  [{ filename: 'a.txt?x=/y' }, 'a.txt'],
  [{ filename: '牛市来了?A/H股溢价 2.5%.pdf' }, '牛市来了_A_H股溢价 2.5%.pdf'],
  [{ filename: 'files/../../a.txt' }, 'files_.._.._a.txt'],
])('proposes for %o the name %s', (request, name) => {
  expect(proposedName(request)).toBe(name)
})

// The longest mount that fits wins: /home/u/Downloads lies in / and /home, which gives 2 blocks of
// 1024 bytes. /homework is not inside /home, so / answers with 1024. A drive is found in either
// case of letters, and its 7 is taken as bytes.
it.each([
  ['/home/u/Downloads', 2048],
  ['/home', 2048],
  ['/homework', 1024],
  ['D:\\data', 7],
])('finds the free space of %s', (folder, bytes) => {
  const disks = [
    { mounted: '/', available: '1' },
    { mounted: '/home', available: '2' },
    { mounted: 'c:', available: 5 },
    { mounted: 'd:', available: 7 },
  ]
  expect(freeSpaceOf(folder, disks)).toBe(bytes)
})
