import { beforeEach, expect, test, vi } from 'vitest'
import type { Authorities, MenuNode } from '@/contract/account'

/** The user's records by family, as the record service keeps them. */
const records: Record<string, { id: string; value?: string }[]> = {}

vi.mock('@/app_shell/records/request', () => ({
  recordsOf: ({ pid }: { pid: string }) => ({
    get: async () => structuredClone(records[pid] ?? []),
    add: async (fields: object) => void (records[pid] ??= []).push({ id: 'first', ...fields }),
    update: async (id: string, fields: object) =>
      void Object.assign(
        records[pid]!.find((record) => record.id === id)!,
        fields,
      ),
  }),
}))

const { noteNewSceneMenus, readSceneMenus } = await import('./sceneMenus')

const bar = (english: string, ...ids: number[]): MenuNode => ({
  id: english,
  menuCnCaption: english,
  menuEnCaption: english,
  menus: [
    {
      id: `${english} group`,
      menuCnCaption: '',
      menus: ids.map((id) => ({ id, menuCnCaption: '', newScene: 1 })),
    },
  ],
})

const rights = {
  menus: [bar('Quotes', 1, 2), bar('Tool', 7)],
  sceneMenus: [bar('Morning', 3, 4), bar('Evening', 5)],
  functionDatas: [],
} satisfies Authorities

beforeEach(() => {
  for (const pid in records) delete records[pid]
})

const choice = JSON.stringify({ showSceneMenu: 1, sceneMenuIds: ['5'] })

test.each([
  ['no record', undefined, undefined],
  ['switched off', '{"sceneMenuIds":["5"]}', undefined],
  ['damaged', '{', undefined],
  ['plain', choice, ['Evening', 'Tool']],
  ['percent-encoded', encodeURIComponent(choice), ['Evening', 'Tool']],
  ['without a list', '{"showSceneMenu":true}', ['Tool']],
])('the choice of scene menus: %s', async (_, value, bars) => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  if (value) records['271001'] = [{ id: '1', value }]
  expect((await readSceneMenus(rights))?.map(({ id }) => id)).toEqual(bars)
})

test('a choice does not lock out whoever has no scene menus any more', async () => {
  records['271001'] = [{ id: '1', value: choice }]
  expect(await readSceneMenus({ ...rights, sceneMenus: [] })).toBeUndefined()
})

test('the user is told once of new scene menus, and one record keeps them', async () => {
  expect(await noteNewSceneMenus(rights, 'u1')).toBe(true)
  expect(await noteNewSceneMenus(rights, 'u1')).toBe(false)
  rights.sceneMenus.push(bar('Night', 6))
  expect(await noteNewSceneMenus(rights, 'u1')).toBe(true)
  expect(records['271000']).toEqual([
    { id: 'first', value: '3,4,5,6', name: '自定义置顶菜单历史-u1' },
  ])
})
