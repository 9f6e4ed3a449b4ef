import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'
import type { Window } from '../page/window'
import type { FileAsker } from '../types'
import { createFileQuestions } from './fileQuestions'

vi.mock('./dialogs', () => ({ askForPaths: async () => undefined }))

it('asks for a second file after the first, also by the same name, and for one after a double-click', async () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(0)
  const questions = createFileQuestions('/home', () => ({}) as Window)
  const shown: { name: string; answer: (paths: string[]) => void }[] = []
  const asker: FileAsker = ({ defaultPath }) =>
    new Promise((answer) => shown.push({ name: defaultPath!, answer }))
  questions.askInWindow(asker)
  const ask = (defaultPath: string) => questions.ask({ type: 'save', defaultPath })

  const [first, again, second] = [ask('a.xlsx'), ask('a.xlsx'), ask('b.xlsx')]
  expect(await again).toEqual([])
  now.mockReturnValue(2_000)
  const namesake = ask('a.xlsx')
  const names = () => shown.map(({ name }) => name)
  await vi.waitFor(() => expect(names()).toEqual(['/home/a.xlsx']))
  shown[0]!.answer(['/a'])
  expect(await first).toEqual(['/a'])
  await vi.waitFor(() => expect(names()).toEqual(['/home/a.xlsx', '/b.xlsx']))

  shown[1]!.answer([])
  expect(await second).toEqual([])
  await vi.waitFor(() => expect(names()).toEqual(['/home/a.xlsx', '/b.xlsx', '/a.xlsx']))

  const late = ask('c.xlsx')
  questions.cancel()
  shown[2]!.answer(['/a2'])
  expect([await namesake, await late, shown.length]).toEqual([['/a2'], [], 3])
})

it('begins in the folder of the last answer, as long as there is one', async () => {
  const questions = createFileQuestions('/home', () => ({}) as Window)
  const folder = mkdtempSync(join(tmpdir(), 'sheets-'))
  const asker = vi.fn<FileAsker>().mockResolvedValueOnce([folder]).mockResolvedValue([])
  questions.askInWindow(asker)
  const begins = async (defaultPath: string) => {
    await questions.ask({ type: 'save', defaultPath })
    return asker.mock.lastCall![0].defaultPath
  }

  await questions.ask({ type: 'open', properties: ['openDirectory'] })
  expect(await begins('a.xlsx')).toBe(join(folder, 'a.xlsx'))
  expect(await begins('/own/a.xlsx')).toBe('/own/a.xlsx')
  rmSync(folder, { recursive: true })
  expect(await begins('b.xlsx')).toBe('/home/b.xlsx')
})
