// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { useRootStore } from '@/app_shell/store/root'
import { Category } from '@/dictionaries/market/productClasses'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { type BoardColumn, ListKind } from '../params'
import { columnsInSight } from './columnsInSight'
import { useBoardColumns } from './useBoardColumns'
import { useColumnStyles } from './useColumnStyles'
import { useColumnWidths } from './useColumnWidths'

// Each character is as wide as the font size, so expected widths can be worked out by hand. The
// size is read anew on each call of `textMeasure`.
vi.mock('./textMeasure', () => ({
  textMeasure() {
    const { textSize } = useRootStore()
    return (text: string) => text.length * textSize
  },
}))

const columnsNamed = (...ids: string[]) =>
  ids.map((id): BoardColumn => ({ id, name: '', canSort: 0 }))

// A fresh store keeps the font level of one test out of the next.
beforeEach(() => setActivePinia(createPinia()))

it('freezes columns only on a board that scrolls, and that has room for another', () => {
  const room = ref(0)
  const { styles } = useColumnStyles({
    columns: () => columnsNamed('index', 'prod_code', 'last_px', 'prod_name', 'open_px', 'high_px'),
    widths: () => [55, 80, 80, 120, 80, 80],
    comparePrefix: () => undefined,
    prodNameWidth: () => undefined,
    frozen: () => 4,
    room: () => room.value,
    scrolled: () => 0,
  })
  const left = (width: number) => {
    room.value = width
    return styles.value.map((style) => style.left)
  }
  // The four frozen columns take 55 + 80 + 80 + 120 = 335, and another needs 80: 414 is one short
  // and 415 is enough. At 495 all six fit, so there is nothing to scroll.
  expect(left(414)).toEqual(Array(6).fill(undefined))
  expect(left(415)).toEqual(['0px', '55px', '135px', '215px', undefined, undefined])
  expect(left(495)).toEqual(Array(6).fill(undefined))
})

it('widens a column for its longest text, up to a limit, but never the one that the host measures', async () => {
  const columns = shallowRef(columnsNamed('prod_name', 'industry'))
  const hostWidth = ref<number>()
  // The scope stands in for a component as the owner of the watchers.
  const { widths, fit } = effectScope().run(() =>
    useColumnWidths(
      () => columns.value,
      () => hostWidth.value,
    ),
  )!
  expect(widths.value).toEqual([120, 80])
  fit(1, '半导体设备制造业')
  const wide = widths.value[1]!
  // As many characters as before, hence the same width: the column must neither grow nor shrink.
  fit(1, 'abcdefgh')
  expect([wide > 80 - 16, widths.value[1]]).toEqual([true, wide])
  // 60 characters would need far more than the limit of 200.
  fit(1, '长'.repeat(60))
  expect(widths.value[1]).toBe(200)
  hostWidth.value = 140
  // Gives the new host width time to arrive before the next text is measured.
  await nextTick()
  fit(0, '长'.repeat(60))
  expect(widths.value[0]).toBe(140)
})

it('keeps room for the texts that it has shown when the font changes', async () => {
  const columns = columnsNamed('prod_name', 'industry')
  const { widths, fit } = effectScope().run(() =>
    useColumnWidths(
      () => columns,
      () => undefined,
    ),
  )!
  fit(1, '半导体设备制造业')
  // Eight characters at size 12 and 16 of padding make 112; at size 15 they make 136, without
  // another call of `fit`.
  expect(widths.value).toEqual([120, 8 * 12 + 16])
  useRootStore().appearance.fontLevel = 5
  await nextTick()
  expect(widths.value).toEqual([120, 8 * 15 + 16])
})

it('shows the columns of all shares also when one of Beijing leads them', async () => {
  const board = useBoardColumns({
    params: () => ({ type: ListKind.Block, blockCode: 'X00001.XI.VEPUHS' }),
    canEditField: () => false,
    customFields: () => [],
    selectedCustomFields: () => [],
  })
  // Both securities bring their type code, so `chooseFor` has no need to ask the service for it.
  const beijing = { prod_code: '870187', finance_mic: 'NEEQ', hq_type_code: 'JJZR' }
  const shenzhen = { prod_code: '300507', finance_mic: 'XSHE', hq_type_code: 'ESA.GEM' }
  // The first security outside NEEQ decides, though it comes second. With no such security, as in
  // the next call, the first one does.
  await board.chooseFor([beijing, shenzhen] as ListedSecurity[])
  expect(board.category.value).toBe(Category.ShenzhenShare)
  await board.chooseFor([beijing] as ListedSecurity[])
  expect(board.category.value).toBe(Category.NeeqShare)
})

it('names the columns in sight, the frozen ones and some spare ones', () => {
  const widths = Array.from({ length: 20 }, () => 100)
  // Columns 10 to 12 fill 1,000 to 1,300, and two spare ones on each side make 8 to 14. The frozen
  // column 0 has spare neighbours too, 1 and 2.
  expect(columnsInSight(widths, 1, 1_000, 300)).toEqual([0, 1, 2, 8, 9, 10, 11, 12, 13, 14])
  expect(columnsInSight(widths, 0, 0, 10_000)).toHaveLength(20)
})
