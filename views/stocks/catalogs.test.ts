/*
 * Checks how sector trees become the list of tiles and the cascader, with the plate service
 * replaced by mocks. A test sets the answers of the calls it needs, then compares the list that
 * comes back.
 */
import { expect, it, vi } from 'vitest'
import { levels, tiles } from './catalogs'

/**
 * `vi.mock` is moved above the imports, so the object its factory reads must be hoisted with it or
 * it would not exist yet.
 */
const plate = vi.hoisted(() => ({
  getPlateAllChildByName: vi.fn(),
  getPlateChildByName: vi.fn(),
  getPlateChildById: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { plate } } }) }))

const sector = (sectornum: number, prod_name: string, chilspelling = '') => ({
  sectornum,
  prod_name,
  chilspelling,
  prod_code: String(sectornum),
  finance_mic: 'M',
})

it('lists each name once under its initial, which only the first one shows', async () => {
  const children = [
    sector(1, '银行', 'YH'),
    sector(2, '医药', 'YY'),
    sector(3, '电子', 'DZ'),
    sector(4, '银行', 'YH'),
  ]
  plate.getPlateAllChildByName.mockResolvedValue([{ prod_name: '申万', children }])
  const { list } = await tiles(['hangYe'])
  expect(Object.entries(Object.values(list)[0]!)).toEqual([
    ['D', [{ key: 'D', name: '电子', value: '3.M' }]],
    [
      'Y',
      [
        { key: 'Y', name: '医药', value: '2.M' },
        { key: '', name: '银行', value: '1.M' },
      ],
    ],
  ])
})

it('follows regions down until they have no parts', async () => {
  plate.getPlateChildByName.mockResolvedValue([sector(1, '广东'), sector(2, '北京')])
  plate.getPlateChildById.mockImplementation(async (id) => (id === 1 ? [sector(3, '深圳')] : []))
  // Strict equality also refuses `children: undefined`, so a region without parts must lack the
  // key.
  expect((await levels(['diYu'])).list).toStrictEqual([
    { name: '广东', value: '1.M', children: [{ name: '深圳', value: '3.M' }] },
    { name: '北京', value: '2.M' },
  ])
})
