/*
 * Checks that damaged rights are reduced to their readable members, at the top as well as in
 * nested menus.
 */
import { expect, it } from 'vitest'
import { readAuthorities } from './authorities'

const none = { menus: [], functionDatas: [], sceneMenus: [] }

it.each([
  ['nothing', undefined, none],
  ['odd lists', { menus: null, functionDatas: {}, functionCodes4ContentRights: 5 }, none],
  [
    'damaged members, also deep in a menu',
    {
      menus: [null, { id: 1, menus: [5, { id: 2, menus: null }] }],
      functionDatas: [null, { id: 7 }],
      functionCodes4ContentRights: ['HQ1'],
    },
    {
      ...none,
      menus: [{ id: 1, menus: [{ id: 2 }] }],
      functionDatas: [{ id: 7 }],
      functionCodes4ContentRights: ['HQ1'],
    },
  ],
])('keeps of the rights what can be read: %s', (_, sent, read) => {
  // `toEqual` overlooks properties that are undefined, which the reader sets for absent submenus
  // and codes; a strict comparison would fail here.
  expect(readAuthorities(sent)).toEqual(read)
})
