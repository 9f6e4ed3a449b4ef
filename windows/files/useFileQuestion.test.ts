/*
 * Runs the file question against a small folder tree in memory and reads its outcome from what is
 * published. Each test builds a dialog, acts on it as a user would, and waits for the path, the
 * problem text or the published answer, since the folder reads behind them are asynchronous. The
 * mocks for publishing and for the confirm box are shared, so their calls are cleared before each
 * test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { FileQuestion } from '@/contract/fileQuestion'

/**
 * A trailing slash marks a folder within a list, while the keys are paths without one.
 */
const folders: Record<string, string[]> = {
  '/': ['home/'],
  '/home': ['旧/', 'b.xlsx', 'a.csv', 'c.txt'],
  '/home/旧': ['a.xlsx'],
}
const publish = vi.fn()
const showConfirmBox = vi.fn()

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    id: 5,
    api: {
      platform: { publish },
      fs: {
        // Finds files only: the entry '旧/' gives '/home/旧/', which differs from the path
        // '/home/旧'.
        access: async (path: string) =>
          Object.entries(folders).some(([folder, names]) =>
            names.some((name) => `${folder}/${name}` === path),
          ),
        async readFolder(path: string) {
          // This rejection is how the code under test learns that a path is no folder, be it
          // missing or a file.
          if (!folders[path]) throw new Error('ENOENT')
          return folders[path].map((name) => ({
            name: name.replace('/', ''),
            isFolder: name.endsWith('/'),
            size: 1,
            changed: 1,
          }))
        },
      },
    },
  }),
}))
vi.mock('@/components/common/dialogs/boxes', () => ({ showConfirmBox }))
const { useFileQuestion } = await import('./useFileQuestion')

beforeEach(() => vi.clearAllMocks())

async function asked(question: Partial<FileQuestion>) {
  const dialog = useFileQuestion({
    type: 'save',
    title: '',
    defaultPath: '',
    commonFolders: [],
    ...question,
  })
  // The path stays empty until the first folder has been read, and only then do the items exist
  // that a test selects from.
  await vi.waitFor(() => expect(dialog.path.value).not.toBe(''))
  const names = () => dialog.items.value.map(({ name }) => name)
  return {
    ...dialog,
    names,
    // A name that is not listed gives -1, which is the same as no selection.
    select: (name: string) => (dialog.selected.value = names().indexOf(name)),
  }
}
/**
 * Compares the whole list of calls, so a second answer would fail as well as a wrong one.
 */
const answered = (...paths: string[]) =>
  vi.waitFor(() => expect(publish.mock.calls).toEqual([['files/chosen', { windowId: 5, paths }]]))

it('begins where there is a folder, and completes the name with the proposed ending', async () => {
  // The parent '/home/missing' cannot be read, so the search climbs to '/home', while the proposed
  // name stays.
  const dialog = await asked({ defaultPath: '/home/missing/行情.xlsx' })
  expect([dialog.path.value, dialog.name.value]).toEqual(['/home', '行情.xlsx'])
  dialog.name.value = ' 表 '
  void dialog.accept()
  await answered('/home/表.xlsx')
})

it('saves into the first folder, also for who accepts before it has been read', async () => {
  const question = { title: '', defaultPath: '/home/行情.xlsx', commonFolders: [] }
  // Bypasses asked(), which would wait for the folder; here accept itself has to wait for it.
  void useFileQuestion({ type: 'save', ...question }).accept()
  await answered('/home/行情.xlsx')
})

it('replaces a file only when the user agrees, also one whose ending was left out', async () => {
  const dialog = await asked({ defaultPath: '/home/行情.xlsx' })
  // 'b' becomes 'b.xlsx' before the check for an existing file, so the question names the file
  // that would be lost.
  dialog.name.value = 'b'
  void dialog.accept()
  await vi.waitFor(() => expect(showConfirmBox).toHaveBeenCalledTimes(1))
  expect(showConfirmBox.mock.lastCall![0].message).toContain('b.xlsx')
  expect(publish).not.toHaveBeenCalled()
  showConfirmBox.mock.lastCall![0].onOk()
  await answered('/home/b.xlsx')
})

it('goes into a folder whose name is typed in place of a file', async () => {
  const dialog = await asked({ defaultPath: '/home/行情.xlsx' })
  dialog.name.value = '旧'
  void dialog.accept()
  await vi.waitFor(() => expect(dialog.path.value).toBe('/home/旧'))
  expect(dialog.name.value).toBe('行情.xlsx')
})

// The slash in '12/28 行情' makes '/home/12' the parent, which does not exist. In the second case 85
// characters of three bytes are exactly 255, and the added '.xlsx' brings them to 260, over the
// limit.
it.each([
  ['whose folder is missing', '12/28 行情', '/home/12'],
  ['that no file can have', '长'.repeat(85), '过长'],
])('asks again for a name %s', async (_, name, problem) => {
  const dialog = await asked({ defaultPath: '/home/行情.xlsx' })
  dialog.name.value = name
  void dialog.accept()
  await vi.waitFor(() => expect(dialog.problem.value).toContain(problem))
  expect(publish).not.toHaveBeenCalled()
})

it('offers the files that fit, after the folders', async () => {
  const filters = [{ name: '文件', extensions: ['xlsx', 'csv'] }]
  const dialog = await asked({ type: 'open', defaultPath: '/home', filters })
  expect(dialog.names()).toEqual(['旧', 'a.csv', 'b.xlsx'])
  dialog.select('b.xlsx')
  await dialog.open()
  await answered('/home/b.xlsx')
})

it('opens a file whose path is pasted in place of a folder, but saves nothing over it', async () => {
  const open = await asked({ type: 'open', defaultPath: '/home' })
  await open.goTo('/home/missing.xlsx')
  await vi.waitFor(() => expect(open.problem.value).toContain('missing.xlsx'))
  const save = await asked({ defaultPath: '/home/行情.xlsx' })
  // When saving, a typed path is only ever tried as a folder, so an existing file ends in a
  // problem text.
  await save.goTo('/home/b.xlsx')
  await vi.waitFor(() => expect(save.problem.value).toContain('b.xlsx'))
  expect(publish).not.toHaveBeenCalled()
  await open.goTo('/home/b.xlsx\n')
  await answered('/home/b.xlsx')
})

it('answers the selected folder, or else the one that is shown', async () => {
  const question = { type: 'open', defaultPath: '/home', properties: ['openDirectory'] } as const
  const dialog = await asked({ ...question, properties: [...question.properties] })
  expect(dialog.names()).toEqual(['旧'])
  // With nothing selected, open passes on to accept, which answers the folder shown.
  dialog.open()
  await answered('/home')
  // Without this the first answer would still be in the list that answered compares.
  publish.mockClear()
  dialog.select('旧')
  void dialog.accept()
  await answered('/home/旧')
})
