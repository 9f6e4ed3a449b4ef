/*
 * Runs the reading of the user's choice and the noting of new scene menus against a fake record
 * service. Its records are emptied before each test, and a fake clock stands in for the delays of
 * saving. Record 271001 holds the choice, 271000 the ids already told.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { service } from '@/app_shell/records/fakeService'
import type { Authorities, MenuNode } from '@/contract/account'

vi.mock('@/app_shell/records/request', async () => ({
  send: (await import('@/app_shell/records/fakeService')).send,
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
  vi.useFakeTimers()
  service.records = {}
})

/**
 * Entry 5 stands under Evening, so Morning drops out and the Tool bar follows behind. Without a
 * list of ids only Tool remains.
 */
const choice = JSON.stringify({ showSceneMenu: 1, sceneMenuIds: ['5'] })

test.each([
  ['no record', undefined, undefined],
  ['switched off', '{"sceneMenuIds":["5"]}', undefined],
  ['damaged', '{', undefined],
  ['plain', choice, ['Evening', 'Tool']],
  ['percent-encoded', encodeURIComponent(choice), ['Evening', 'Tool']],
  ['without a list', '{"showSceneMenu":true}', ['Tool']],
])('the choice of scene menus: %s', async (_, value, bars) => {
  // The damaged record makes the parser warn, which would clutter the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  if (value) service.records['271001'] = [{ id: '1', name: '', value }]
  expect((await readSceneMenus(rights))?.map(({ id }) => id)).toEqual(bars)
})

test('a choice does not lock out whoever has no scene menus any more', async () => {
  service.records['271001'] = [{ id: '1', name: '', value: choice }]
  expect(await readSceneMenus({ ...rights, sceneMenus: [] })).toBeUndefined()
})

test('the user is told once of new scene menus, and one record keeps them', async () => {
  const note = async () => {
    const hasNew = await noteNewSceneMenus(rights, 'u1')
    // noteNewSceneMenus does not wait for its record to be stored, so the clock moves on here
    // before the next call reads it.
    await vi.advanceTimersByTimeAsync(10_000)
    return hasNew
  }
  expect(await note()).toBe(true)
  expect(await note()).toBe(false)
  // The ids grow from 3,4,5 to 3,4,5,6, which makes one of them unknown again. Entries 1, 2 and 7
  // carry the mark too, but stand outside the scene menus and are not noted.
  rights.sceneMenus.push(bar('Night', 6))
  expect(await note()).toBe(true)
  expect(service.records['271000']).toMatchObject([
    { value: '3,4,5,6', name: '自定义置顶菜单历史-u1' },
  ])
})
