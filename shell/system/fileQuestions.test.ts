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
  await vi.waitFor(() => expect(names()).toEqual(['/home/a.xlsx', '/home/b.xlsx']))

  shown[1]!.answer([])
  expect(await second).toEqual([])
  await vi.waitFor(() => expect(names()).toEqual(['/home/a.xlsx', '/home/b.xlsx', '/home/a.xlsx']))

  const late = ask('c.xlsx')
  questions.end()
  shown[2]!.answer(['/a2'])
  expect([await namesake, await late, shown.length]).toEqual([['/a2'], [], 3])
})
